import { useState } from "react";
import { membersOf } from "../base/guards";
import { findClashes } from "../sync/service/formEdits";
import type { JoiningRules } from "../sync/service/sharedStore";

/**
 * What a form was opened with: only what differs from that is saved. Where somebody else has changed the same, `refuse`
 * takes up the newest values, to be shown beside their fields. From then on the form was opened with those, so that the
 * next save goes through.
 */
export function useOpenedForm<Form extends object>(read: () => Form, rules?: JoiningRules) {
  const [opened, setOpened] = useState(read);
  const [news, setNews] = useState<Partial<Form>>({});
  const refuse = (newest: Form, edited: Form) => {
    const names = findClashes({ newest, edited, madeFrom: opened }, rules);
    const values = Object.fromEntries(names.map((name) => [name, membersOf(newest)[name]])) as Partial<Form>;
    setOpened({ ...opened, ...values });
    setNews(values);
    return names;
  };
  return { opened, news, refuse };
}
