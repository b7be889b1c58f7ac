import { expect, test } from "vitest";
import { resolveCapturePageLimit } from "./pageLimit";

test.each([
  [undefined, 12],
  [0, 12],
  [Number.NaN, 12],
  [8, 8],
  [3.7, 3],
  [20, 12],
  [-1, 1],
])("a limit of %s is %i pages", (limit, pages) => expect(resolveCapturePageLimit(limit)).toBe(pages));
