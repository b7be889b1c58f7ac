import { syncProvendiHousehold } from "./householdSync";
import { createProvendiHousehold, joinProvendiHousehold } from "./membership";

// Both say whether the first exchange has succeeded. The device belongs to the household all the same, and the exchange
// goes on by itself.

export async function createAndShareHousehold(householdName?: string): Promise<boolean> {
  await createProvendiHousehold(householdName);
  return isInStep();
}

export async function joinAndFetchHousehold(pairingCode: string, deviceName?: string): Promise<boolean> {
  await joinProvendiHousehold(pairingCode, deviceName);
  return isInStep();
}

async function isInStep(): Promise<boolean> {
  try {
    await syncProvendiHousehold();
    return true;
  } catch {
    return false;
  }
}
