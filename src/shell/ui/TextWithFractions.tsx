const FRACTION = /(?<![\d/.,])([1-9]\d?\/(?:[2-68]|1[06]))(?![\d/])/;

/** A cook's sentence, its fractions drawn as such. They are marked one by one: the font would also raise other numbers. */
export function TextWithFractions({ text }: { text: string }) {
  return text.split(FRACTION).map((part, index) =>
    index % 2 === 0 ? (
      part
    ) : (
      <span key={index} className="pv-fraction">
        {part}
      </span>
    ),
  );
}
