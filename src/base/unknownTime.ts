/**
 * Stands in records that need a time where nobody noted one. The present would differ at every read and on every
 * device, so that the record never equalled itself.
 */
export const UNKNOWN_TIME = "1970-01-01T00:00:00.000Z";
