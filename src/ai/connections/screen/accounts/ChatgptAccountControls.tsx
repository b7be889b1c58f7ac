import { useState } from "react";
import { PrimaryButton, TickField } from "../../../../shell/ui";
import { withStoredData } from "../../../../storage/withStoredData";
import type { UserAiAccount } from "../../../accounts/accountStatus";
import { readChatgptPhotoAccountId, saveChatgptPhotoAccountId } from "../../../accounts/chatgptPhotoAccount";
import { startChatgptAuthorization } from "../../../accounts/userAccounts";
import type { UserAiAccounts } from "./useUserAiAccounts";

/** Begins the sign-in on ChatGPT's own page. */
export function signInToChatgpt(accounts: UserAiAccounts, accountId?: string, consent?: boolean): Promise<void> {
  return accounts.act({
    key: "chatgpt",
    startNote: "Opening secure ChatGPT sign-in…",
    work: async () => {
      await startChatgptAuthorization(accountId, consent);
    },
    doneNote:
      "Finish signing in on ChatGPT’s page, then return here. Provendi will check the connection automatically.",
  });
}

type ChatgptAccountControlsProps = { account: UserAiAccount; accounts: UserAiAccounts; isUsable: boolean };

/** What only a ChatGPT account has: its plan, and photos besides recipes. */
export function ChatgptAccountControls({ account, accounts, isUsable }: ChatgptAccountControlsProps) {
  const { id, connected, canRead, lastError } = account;
  const { isBusy, isSigningIn, busyKey, status } = accounts;
  const [chosenId, setChosenId] = useState(readChatgptPhotoAccountId);
  const photoKinds = (status?.supported && status.photoKinds) || [];
  const readsPhotos = photoKinds.includes("product") && photoKinds.includes("receipt");
  const isChosen = chosenId === id;
  const needsPlan = connected && (!canRead || lastError?.kind === "not-eligible");

  async function choose(isWanted: boolean): Promise<void> {
    try {
      await withStoredData(() => saveChatgptPhotoAccountId(isWanted ? id : undefined));
      accounts.say(
        isWanted
          ? "ChatGPT is selected for new product and till-slip scans on this device."
          : "ChatGPT photo reading is turned off on this device.",
      );
    } catch {
      accounts.setError("The ChatGPT photo setting could not be saved. Try again.");
    }
    setChosenId(readChatgptPhotoAccountId());
  }

  const signInProps = {
    disabled: isBusy || isSigningIn,
    loading: busyKey === "chatgpt",
    loadingLabel: "Opening sign-in…",
  };
  return (
    <>
      {((isUsable && readsPhotos) || isChosen) && (
        <div>
          <TickField
            label="Use ChatGPT for product photos and till slips"
            checked={isChosen}
            disabled={isBusy}
            onChange={choose}
          />
          <p className="pv-card-subtitle">
            When reading is needed, Provendi sends the photos to ChatGPT using this account. Review the result before
            stocking.
          </p>
        </div>
      )}
      {!connected && (
        <PrimaryButton {...signInProps} onClick={() => signInToChatgpt(accounts, id)}>
          Reconnect ChatGPT
        </PrimaryButton>
      )}
      {needsPlan && (
        <PrimaryButton {...signInProps} onClick={() => signInToChatgpt(accounts, id, true)}>
          Enable ChatGPT plan
        </PrimaryButton>
      )}
    </>
  );
}
