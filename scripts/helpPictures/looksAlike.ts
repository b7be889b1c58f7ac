import sharp from "sharp";

/** A browser draws some edges a little differently each time. Text that has changed differs by far more. */
const UNSEEN = 40;
/** A whole area in another shade is seen, however near it is. */
const UNSEEN_ON_AVERAGE = 0.25;

/** Whether nobody would tell one picture from the other. */
export async function looksAlike(one: Buffer, other: Buffer): Promise<boolean> {
  const [first, second] = await Promise.all([one, other].map(readColours));
  if (first!.width !== second!.width || first!.colours.length !== second!.colours.length) return false;
  let sum = 0;
  for (const [at, colour] of first!.colours.entries()) {
    const difference = Math.abs(colour - second!.colours[at]!);
    if (difference > UNSEEN) return false;
    sum += difference;
  }
  return sum <= UNSEEN_ON_AVERAGE * first!.colours.length;
}

async function readColours(picture: Buffer) {
  const { data, info } = await sharp(picture).removeAlpha().raw().toBuffer({ resolveWithObject: true });
  return { colours: data, width: info.width };
}
