import { useEffect, useState } from "react";
import { messageOf } from "../../../base/errors";
import { followRecipeQueue } from "../queueSignals";
import { readAutomaticRecipeJob } from "../queueStore";
import type { AutomaticRecipeJob } from "../recipeJob";

interface JobRead {
  readonly job?: AutomaticRecipeJob | undefined;
  readonly error?: string;
  /** It has been looked for. */
  readonly isRead: boolean;
}

/** One capture as it stands, whichever window is at work on it. */
export function useRecipeJob(id: string): JobRead {
  const [read, setRead] = useState<JobRead>({ isRead: false });
  useEffect(() => {
    let latest = 0;
    const load = async () => {
      const own = ++latest;
      const next = await readAutomaticRecipeJob(id).then(
        (job) => ({ job: job?.discarded ? undefined : job }),
        (error) => ({ error: messageOf(error, "Saved recipe captures could not be read.") }),
      );
      if (own === latest) setRead((before) => ({ ...before, error: undefined, ...next, isRead: true }));
    };
    void load();
    const unfollow = followRecipeQueue(load);
    return () => {
      latest = -1;
      unfollow();
    };
  }, [id]);
  return read;
}
