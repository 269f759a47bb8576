import { useIsPicked } from "@/artists/useIsPicked";
import { Callout } from "@/kit/status/Callout";
import type { Cue } from "../cues";
import { useShowDayLabels } from "./useShowDayLabels";

/** Whoever moves the cue of a talk reads that those who picked it as a session don't hear of it. */
export function SessionsStayNotice({ moved }: { moved: Cue[] }) {
  const { t } = useShowDayLabels();
  const isPicked = useIsPicked();
  const tellsOld = moved.some(({ programmingItemId }) => isPicked(programmingItemId));
  return tellsOld && <Callout role="status">{t("moveCue.sessionsStay")}</Callout>;
}
