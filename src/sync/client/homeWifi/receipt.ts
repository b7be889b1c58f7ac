import { parseJson } from "../../../base/guards";
import { getDeviceStore } from "../../../storage/deviceStore";
import { STORAGE_KEYS } from "../../../storage/keys";
import { removeStoredValue, writeStoredValue } from "../../../storage/storedValues";
import { withStoredData } from "../../../storage/withStoredData";
import { isMembershipReceipt, isSameSession, type MembershipReceipt } from "../../service/nativeConnection";

const KEY = STORAGE_KEYS.nativeMembershipReceipt;

/** What the app still has to hear. The household has decided already, so nothing waits for the app's answer. */
export function readMembershipReceipt(): MembershipReceipt | undefined {
  const receipt = parseJson(getDeviceStore()?.getItem(KEY) ?? "");
  return isMembershipReceipt(receipt) ? receipt : undefined;
}

/** In the task that notes the household. */
export function noteMembershipReceipt(receipt: MembershipReceipt): void {
  writeStoredValue(KEY, receipt);
}

/** The app has answered for this session, or for whichever there is. */
export async function forgetMembershipReceipt(
  session?: Pick<MembershipReceipt, "sessionId" | "sessionHash">,
): Promise<void> {
  const isMeant = () => {
    const receipt = readMembershipReceipt();
    return receipt !== undefined && (!session || isSameSession(receipt, session));
  };
  if (isMeant()) await withStoredData(() => (isMeant() ? removeStoredValue(KEY) : undefined));
}
