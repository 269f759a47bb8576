import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Callout } from "@/kit/status/Callout";
import type { Cue } from "../cues";
import { useShowDayLabels } from "./useShowDayLabels";

/** Whoever moves the doors reads that ticket holders don't hear of it. */
export function DoorsStayNotice({ moved }: { moved: Cue[] }) {
  const { t, clock } = useShowDayLabels();
  const { checkInStart } = useOpenEvent();
  const areDoors = moved.some(({ kind, startsAt }) => kind === "doors" && startsAt === checkInStart);
  return areDoors && <Callout role="status">{t("moveCue.doorsStay", { time: clock(checkInStart) })}</Callout>;
}
