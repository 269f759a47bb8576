/*
 * Turns the decision and the routing state of a submission into badges; the raw status picks both
 * the look and the translation key, so a new status needs a text under each prefix that can show
 * it.
 */
import { useTranslation } from "react-i18next";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import type { Submission } from "./submissions";

export function DecisionBadge({ status }: Submission) {
  const { t } = useTranslation("eventForms");
  return <StatusBadge status={status} text={t(`answers.status.${status}`)} />;
}

export function RoutingBadge({ routing: { status } }: Submission) {
  const { t } = useTranslation("eventForms");
  return <StatusBadge status={status} text={t(`answers.routing.${status}`)} />;
}
