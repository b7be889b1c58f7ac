import type { HelpIconName } from "./icons";

/**
 * What a device or its build may lack. An entry that names one is nowhere in the guide without it. A device joins others
 * either over the home Wi-Fi or with a code.
 */
export type HelpCondition = "android-app" | "windows-app" | "home-wifi" | "pairing-code" | "clipwell" | "support-mail";

interface Conditional {
  readonly onlyWith?: HelpCondition;
}

/** The pictures of single steps, by the step's number. */
export type StepFigureSources = Readonly<Record<number, readonly string[]>>;

/**
 * The guide tells what the app does, in short sentences and in the words on its screens. Names of controls and titles of
 * other guides stand in “curly quotes”, and nothing else does: a test looks for each of them in the code of the screens.
 * Limits are put into the texts as the constants that they are.
 */
export interface HelpChapter {
  /** Part of the address of each entry, so it never changes. */
  readonly id: string;
  readonly navLabel: string;
  readonly title: string;
  readonly eyebrow: string;
  readonly summary: string;
  readonly walkthrough?: HelpStepGuide;
  readonly quickStart?: HelpStepGuide;
  readonly primer?: readonly HelpPrimerEntry[];
  readonly flows?: readonly HelpFlow[];
  readonly capabilities?: readonly HelpCapability[];
  readonly processes: readonly HelpProcess[];
  readonly controls: readonly HelpControl[];
  readonly fieldGroups?: readonly HelpFieldGroup[];
  readonly glossary?: readonly HelpGlossaryEntry[];
  readonly commandGroups?: readonly HelpCommandGroup[];
  readonly figures: readonly HelpFigure[];
  readonly remember: readonly string[];
}

export interface HelpStepGuide {
  readonly title: string;
  /** What whoever follows the steps achieves, in a household's own words: the search looks here. */
  readonly outcome: string;
  readonly steps: readonly string[];
  readonly note?: string;
  readonly stepFigureSources?: StepFigureSources;
}

export interface HelpProcess extends HelpStepGuide, Conditional {
  readonly figureSources?: readonly string[];
  readonly links?: readonly HelpLink[];
}

export interface HelpLink {
  readonly label: string;
  readonly href: string;
}

export interface HelpPrimerEntry extends Conditional {
  readonly icon: HelpIconName;
  readonly title: string;
  readonly explanation: string;
}

export interface HelpFlow extends Conditional {
  readonly title: string;
  readonly summary: string;
  readonly stages: readonly HelpFlowStage[];
  readonly note?: string;
  /** Tells how the app checks itself, not what somebody does. */
  readonly technical?: boolean;
}

export interface HelpFlowStage {
  readonly icon: HelpIconName;
  readonly title: string;
  readonly explanation: string;
}

export interface HelpCapability extends Conditional {
  readonly item: string;
  readonly userCan: string;
  readonly protectedRule: string;
  readonly where: string;
}

export interface HelpControl extends Conditional {
  readonly icon: HelpIconName;
  /** As the screen has it. Controls that share a row are joined by " / ". */
  readonly label: string;
  readonly purpose: string;
  readonly effect: string;
  readonly status?: HelpControlStatus;
}

export type HelpControlStatus = "active" | "display" | "pending";

export const HELP_CONTROL_STATUS_LABELS: Readonly<Record<HelpControlStatus, string>> = {
  active: "Active",
  display: "Display only",
  pending: "Coming later",
};

export interface HelpFieldGroup extends Conditional {
  readonly title: string;
  readonly purpose: string;
  readonly where: string;
  readonly fields: readonly HelpField[];
}

export interface HelpField extends Conditional {
  readonly label: string;
  readonly explanation: string;
}

export interface HelpGlossaryEntry extends Conditional {
  readonly term: string;
  readonly expansion?: string;
  readonly meaning: string;
  readonly example?: string;
}

export interface HelpCommandGroup extends Conditional {
  readonly title: string;
  readonly summary: string;
  readonly commands: readonly HelpVoiceCommand[];
}

export interface HelpVoiceCommand {
  readonly phrase: string;
  readonly action: string;
  readonly note?: string;
}

/** A numbered place in a picture, in percent of its size. */
export interface HelpCallout {
  readonly number: number;
  readonly label: string;
  readonly x: number;
  readonly y: number;
}

/** A picture of the guide, with what to press in it. */
export interface HelpFigure extends Conditional {
  readonly src: string;
  readonly alt: string;
  readonly caption: string;
  readonly width: number;
  readonly height: number;
  readonly callouts: readonly HelpCallout[];
}
