import { readShoppingHistory } from "../../shopping/shoppingTrips";
import { purchaseList } from "../../stock/purchases/purchaseStore";
import { readAutomaticShopping } from "../tripStore";
import { readCleanupPolicy } from "./cleanupPolicy";
import { deleteShoppingTrips } from "./deleteTrips";
import { findExpiredTrips } from "./expiredTrips";
import { findCompletionTime, viewTrip } from "./tripLines";

export interface Cleanup {
  readonly deletedCount: number;
  /** When the next trip is due, if nothing changes until then. */
  readonly nextAt: number | undefined;
}

/**
 * Deletes the completed trips that the household's limits leave out. It is called within `withStoredData`, and throws
 * what keeps it from that: on any doubt nothing goes.
 */
export function cleanUpShoppingTrips(now = Date.now()): Cleanup {
  const policy = readCleanupPolicy();
  if (!policy.enabled) return { deletedCount: 0, nextAt: undefined };
  const history = readShoppingHistory();
  if (history.status === "malformed") {
    throw new Error("Saved Shopping Trips could not be read safely. No trips were removed.");
  }
  const tasks = readAutomaticShopping();
  const purchases = purchaseList.read();
  if (tasks.status === "malformed" || purchases.status === "malformed") {
    throw new Error("Saved receipt tasks could not be read safely. No trips were removed.");
  }
  const tasksById = new Map(tasks.value.trips.map((task) => [task.id, task]));
  const completed = history.value.flatMap((trip) => {
    const completedAt = findCompletionTime(viewTrip(trip, tasksById.get(trip.id), purchases.value), now);
    return completedAt === undefined ? [] : [{ id: trip.id, completedAt }];
  });
  const { ids, nextAt } = findExpiredTrips(completed, policy, now);
  return { deletedCount: ids.length === 0 ? 0 : deleteShoppingTrips(ids), nextAt };
}
