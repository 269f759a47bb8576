import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import type { Submission } from "./submissions";

const TONES = {
  new: "orin",
  accepted: "success",
  declined: "danger",
  none: "silver",
  routed: "success",
  failed: "danger",
  pending: "pending",
} as const;

export function DecisionBadge({ status }: Submission) {
  const { t } = useTranslation("eventForms");
  return <Badge variant={TONES[status]} text={t(`answers.status.${status}`)} />;
}

export function RoutingBadge({ routing: { status } }: Submission) {
  const { t } = useTranslation("eventForms");
  return <Badge variant={TONES[status]} text={t(`answers.routing.${status}`)} />;
}
