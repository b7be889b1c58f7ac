import { Notice } from "../../../shell/ui";

export default function QueueTroubleNotice({ message }: { message: string }) {
  return <Notice tone="warning">{message}</Notice>;
}
