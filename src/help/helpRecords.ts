/** A numbered place in a picture, in percent of its size. */
interface HelpCallout {
  readonly number: number;
  readonly label: string;
  readonly x: number;
  readonly y: number;
}

/** A picture of the guide, with what to press in it. */
export interface HelpFigure {
  readonly src: string;
  readonly alt: string;
  readonly caption: string;
  readonly width: number;
  readonly height: number;
  readonly callouts: readonly HelpCallout[];
}
