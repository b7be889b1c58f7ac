/*
 * Draws the pictures that show a user what to press, on Google's pages and on Provendi's paste
 * step. The Google figures pass a picture, its size and a list of markers to MarkedFigure, which
 * lays the markers over the image in percent, so they stay in place at whatever width the picture
 * is shown. The figure of Provendi's own screen takes another path: it picks a ready help figure
 * by the browser's user agent and puts its own wording on the numbered callouts.
 */
import type { ReactNode } from "react";
import { CONNECTION_HELP_FIGURES } from "../../../../help/connectionFigures";
import { HelpFigureView } from "../../../../help/screen/HelpFigureView";

/** Where something lies in its picture, in percent. */
interface Marker {
  /**
   * Measured from the left edge to the marker's left edge, not to its centre. It also serves as
   * the React key, so two markers in one picture need different values.
   */
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
  /**
   * Either true or absent: React leaves out a data attribute that is undefined but would write
   * false as text, and a style that tests for the attribute would then match.
   */
  readonly isOval?: true;
  readonly label?: string;
}

type MarkedFigureProps = {
  title: string;
  picture: string;
  /**
   * In the picture's own units. The ratio of the two shapes the frame, so space is kept before the
   * lazy image loads and the percentages refer to the right area.
   */
  size: readonly [width: number, height: number];
  alt: string;
  markers: readonly Marker[];
  /**
   * A plain number is taken as pixels by React; left out, it sets no limit.
   */
  widest?: number;
  children: ReactNode;
};

/** A picture in which what to press is marked in red. */
function MarkedFigure({ title, picture, size: [width, height], alt, markers, widest, children }: MarkedFigureProps) {
  return (
    <figure className="pv-marked-figure" style={{ maxInlineSize: widest }}>
      <p>
        <strong>{title}</strong>
      </p>
      <div style={{ aspectRatio: `${width} / ${height}` }}>
        <img src={picture} width={width} height={height} alt={alt} loading="lazy" draggable={false} />
        {markers.map(({ left, top, width: wide, height: high, isOval, label }) => (
          <span
            key={left}
            data-oval={isOval}
            data-label={label}
            style={{ left: `${left}%`, top: `${top}%`, width: `${wide}%`, height: `${high}%` }}
          />
        ))}
      </div>
      <figcaption>{children}</figcaption>
    </figure>
  );
}

export function GoogleCopyControlFigure({ firstUse = false }: { firstUse?: boolean }) {
  return firstUse ? (
    <MarkedFigure
      title="New Google screen: click or tap Copy key"
      picture="/guides/google/first-use-copy-key.svg"
      size={[600, 120]}
      alt="Google's welcome page with Your API key and its Copy key button circled"
      markers={[{ left: 79, top: 28, width: 18, height: 64, isOval: true }]}
    >
      Click or tap the circled Copy key button on Google's page, then return to Provendi. This picture is an example,
      not a working copy button.
    </MarkedFigure>
  ) : (
    <MarkedFigure
      title="API Keys list: click or tap the circled copy icon"
      picture="/guides/google/api-key-copy-control.svg"
      size={[400, 100]}
      alt="The tools beside a key in Google's list, with the leftmost, Copy, circled"
      markers={[{ left: 2, top: 25, width: 13, height: 50, isOval: true }]}
    >
      Copy is the two overlapping rectangles beside your intended key. Click or tap that control on Google's page. Your
      layout and key names may differ.
    </MarkedFigure>
  );
}

export function GoogleWelcomeChoiceFigure() {
  return (
    <MarkedFigure
      title="If this Google welcome question appears"
      picture="/guides/google/first-use-choose-api.svg"
      size={[650, 540]}
      alt="Google's welcome question with Develop with Gemini API and Continue marked"
      markers={[
        { left: 3, top: 45, width: 93, height: 10 },
        { left: 71, top: 86, width: 25, height: 10, isOval: true },
      ]}
    >
      <ol className="pv-numbers">
        <li>
          Choose <strong>Develop with Gemini API</strong>.
        </li>
        <li>
          Then choose <strong>Continue</strong>. It is still grey here, as it is before a choice.
        </li>
      </ol>
    </MarkedFigure>
  );
}

/**
 * Here x and y are the centre of the button in the picture's own units, unlike a Marker, which
 * starts at the top left corner and counts in percent.
 */
export const GOOGLE_CREATE_KEY_FIGURES = {
  empty: {
    picture: "/guides/google/empty-keys.svg",
    size: [590, 280],
    alt: "Google's empty keys page, with Create API key marked in red.",
    target: { x: 478, y: 216, width: 186, height: 56 },
  },
  "quick-create": {
    picture: "/guides/google/first-use-create.svg",
    size: [590, 210],
    alt: "Google's first-use setup, with Create API key marked in red.",
    target: { x: 147, y: 169, width: 230, height: 58 },
  },
} as const;

/**
 * Turns a centre in picture units into a corner in percent. For “empty”, left is (478 − 93) / 590,
 * about 65.3, top is (216 − 28) / 280, about 67.1, and the marker is about 31.5 wide and 20 high.
 */
export function GoogleCreateKeyFigure({ kind }: { kind: keyof typeof GOOGLE_CREATE_KEY_FIGURES }) {
  const { target, size, ...figure } = GOOGLE_CREATE_KEY_FIGURES[kind];
  const [width, height] = size;
  const marker: Marker = {
    left: ((target.x - target.width / 2) / width) * 100,
    top: ((target.y - target.height / 2) / height) * 100,
    width: (target.width / width) * 100,
    height: (target.height / height) * 100,
    label: "Tap here ↓",
  };
  return (
    <MarkedFigure {...figure} size={size} title="Tap Create API key on Google's page." markers={[marker]} widest={280}>
      Example Google screen. Tap the marked button on Google's page.
    </MarkedFigure>
  );
}

/** Our own screen, with its numbers, as this device has it. */
export function GeminiPasteLocationFigure() {
  // Undefined on other systems: the heading then names no system, and the picture and wording are
  // those for Windows.
  const system = /android|windows/i.exec(navigator.userAgent)?.[0].toLowerCase();
  const android = system === "android";
  const picture = android ? "gemini-paste-android.jpg" : "gemini-paste-windows-current.png";
  // The file name must be the end of a src in CONNECTION_HELP_FIGURES, since the callouts of the
  // figure found are read without a check.
  const figure = CONNECTION_HELP_FIGURES.find(({ src }) => src.endsWith(picture))!;
  // Matched to the callouts by position, so the order must follow the numbers in the picture. A
  // callout beyond the third gets an empty label.
  const steps = [
    "Read and tick permission if you agree.",
    android
      ? "Touch and hold in the marked Code from Google box, then choose Paste."
      : "Right-click in the marked Code from Google box and choose Paste, or use Paste code.",
    "Select ENTER after pasting. The picture uses no real code, and some wording may differ.",
  ];
  return (
    <div>
      <p>
        <strong>Back in Provendi{system && `: ${android ? "Android" : "Windows"}`}</strong>
      </p>
      <HelpFigureView
        figure={{ ...figure, callouts: figure.callouts.map((callout, at) => ({ ...callout, label: steps[at] ?? "" })) }}
      />
    </div>
  );
}
