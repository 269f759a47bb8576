import { useTranslation } from "react-i18next";
import { asClock } from "@/kernel/format/wall-clock";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { useCollection } from "@/workspace/useCollection";
import { eventDays } from "../event-days";
import { eventDateOf } from "../set-times";
import { useIsPicked } from "../useIsPicked";
import { usePlans, type Plan } from "./same-time";

const whenAndWhere = ({ startAt, place }: Plan) => `${asClock(startAt).slice(0, 16)} ${place.trim()}`;

interface MovedNoticeProps {
  plan: Plan;
  /** Its session is being changed, and not the programme alone: those who picked it are told. */
  isSession?: boolean;
}

/**
 * Whoever moves something reads who doesn't hear of it: the people in it, and those who picked it as a session; and what
 * the people have for the old day.
 */
export function MovedNotice({ plan, isSession }: MovedNoticeProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const saved = usePlans().find(({ key }) => key === plan.key);
  const days = useCollection(eventDays).rows;
  const dayOf = ({ startAt }: Plan) => {
    const [date = "", startTime = ""] = asClock(startAt).slice(0, 16).split(" ");
    return eventDateOf(days, { date, startTime });
  };
  const isPicked = useIsPicked();
  if (!saved || whenAndWhere(saved) === whenAndWhere(plan)) return null;
  const toTell = isSession ? "form.speakersToTell" : "form.toTell";
  const isOnNewDay = !!plan.startAt && dayOf(plan) !== dayOf(saved);
  const notice = sentences(
    saved.people.length > 0 && t(toTell),
    saved.people.length > 0 && isOnNewDay && t("form.newDay"),
    !isSession && isPicked(plan.key) && t("form.sessionStays"),
  );
  return notice && <Callout role="status">{notice}</Callout>;
}
