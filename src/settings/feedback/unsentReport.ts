import type { KeptValue } from "../../shell/kept";
import type { FeatureRequestType, FeedbackReportType } from "./feedbackReport";

/** A report as it is typed. */
export interface ReportDraft {
  readonly category: FeedbackReportType;
  readonly featureRequestType: FeatureRequestType;
  readonly details: string;
  readonly wantsReply: boolean;
  readonly replyEmail: string;
  readonly withDiagnostics: boolean;
}

/** It waits until it is handed out, whatever else is looked at meanwhile. */
export const unsentReport: KeptValue<ReportDraft | null> = { initial: null };
