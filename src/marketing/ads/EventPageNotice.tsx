import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { Callout } from "@/kit/status/Callout";
import { pageProblemOf } from "./event-page";

/** For whoever pays for ads that lead to an event's page. */
export function EventPageNotice({ eventId }: { eventId: string }) {
  const { t } = useTranslation("ads");
  const { data: event } = useEvent(eventId);
  const problem = event && pageProblemOf(event);
  return problem && <Callout iconName="warning">{t(problem)}</Callout>;
}
