import { type ReactNode, useEffect, useState } from "react";
import type { ChatgptPhotoKind } from "../../ai/accounts/accountStatus";
import { canReadWithUserAiAccounts } from "../../ai/accounts/accountTimes";
import { readChatgptPhotoAccountId } from "../../ai/accounts/chatgptPhotoAccount";
import { readUserAiAccounts, USER_AI_ACCOUNTS_CHANGED_EVENT } from "../../ai/accounts/userAccounts";
import { GooglePhotoReaderStatusLine } from "../../ai/connections/screen/drive/GooglePhotoReaderStatusLine";
import { readChosenPhotoAccount } from "../../receipts/photoAccounts";
import { findSlipTextReader } from "../../receipts/slips/slipReader";
import { POE_READER_NAME, StatusLine } from "./RecipeReaderStatus";

type PhotoAccountStatusProps = {
  kind: ChatgptPhotoKind;
  /** Where the app's own readers are asked. */
  otherwise: ReactNode;
};

/** Names the account that was chosen to read these photos. */
export function PhotoAccountStatus({ kind, otherwise }: PhotoAccountStatusProps) {
  const account = readChosenPhotoAccount(kind);
  if (kind === "receipt" && findSlipTextReader()?.reader === "google-drive") return <GooglePhotoReaderStatusLine />;
  if (account === "chatgpt") return <ChatgptPhotoAccountStatus kind={kind} />;
  return account === "poe" ? <StatusLine state="connected">{POE_READER_NAME}</StatusLine> : otherwise;
}

const CHECKING = { state: "checking", label: "Checking ChatGPT…" };

function ChatgptPhotoAccountStatus({ kind }: { kind: ChatgptPhotoKind }) {
  const [{ state, label }, setStatus] = useState(CHECKING);
  useEffect(() => {
    let latest = new AbortController();
    const check = async () => {
      latest.abort();
      latest = new AbortController();
      const { signal } = latest;
      setStatus(CHECKING);
      const found = await findStatus(kind, signal);
      if (!signal.aborted) setStatus(found);
    };
    void check();
    const listening = new AbortController();
    for (const name of ["focus", "online", "offline", USER_AI_ACCOUNTS_CHANGED_EVENT]) {
      window.addEventListener(name, check, { signal: listening.signal });
    }
    return () => {
      listening.abort();
      latest.abort();
    };
  }, [kind]);
  return <StatusLine state={state}>{label}</StatusLine>;
}

async function findStatus(kind: ChatgptPhotoKind, signal: AbortSignal) {
  if (!navigator.onLine) return { state: "offline", label: "Offline · photos stay here" };
  const chosenId = readChatgptPhotoAccountId();
  try {
    const status = await readUserAiAccounts(signal);
    if (!status.supported || !status.photoKinds?.includes(kind)) {
      return { state: "unavailable", label: "Update Provendi for ChatGPT photo reading" };
    }
    const accounts = status.accounts.filter(({ id, provider }) => id === chosenId && provider === "chatgpt");
    return canReadWithUserAiAccounts({ ...status, accounts }, Date.now())
      ? { state: "connected", label: "ChatGPT connected" }
      : { state: "setup-required", label: "Check ChatGPT in Account & Connections" };
  } catch {
    return { state: "unavailable", label: "ChatGPT connection could not be checked" };
  }
}
