import { useEffect, useState } from "react";
import { messageOf } from "../../../base/errors";
import { followStoredKeys } from "../../../storage/followStoredKeys";
import { STORAGE_KEYS } from "../../../storage/keys";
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
    // Another device of the household may take it on.
    const unfollow = [followRecipeQueue(load), followStoredKeys([STORAGE_KEYS.nativeScans], load)];
    return () => {
      latest = -1;
      for (const end of unfollow) end();
    };
  }, [id]);
  return read;
}
