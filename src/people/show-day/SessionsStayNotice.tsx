import { sessions } from "@/artists/sessions";
import { Callout } from "@/kit/status/Callout";
import { useCollection } from "@/workspace/useCollection";
import type { Cue } from "../cues";
import { useShowDayLabels } from "./useShowDayLabels";

/** Whoever moves the cue of a talk reads that those who picked it as a session don't hear of it. */
export function SessionsStayNotice({ moved }: { moved: Cue[] }) {
  const { t } = useShowDayLabels();
  const isPicked = useCollection(sessions).rows.some(
    ({ programmingItemId: itemId, status, pickedCount }) =>
      !!itemId && status === "open" && pickedCount > 0 && moved.some((cue) => cue.programmingItemId === itemId),
  );
  return isPicked && <Callout role="status">{t("moveCue.sessionsStay")}</Callout>;
}
