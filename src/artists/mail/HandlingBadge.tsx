import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import type { EmEmailThread } from "@/workspace/conversations";

/** Says of a conversation that nobody need look after it. */
export function HandlingBadge({ thread: { handlingStatus } }: { thread: EmEmailThread }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "inbox.handling" });
  if (handlingStatus !== "replied" && handlingStatus !== "handled") return null;
  return <Badge size="small" variant="success" text={t(handlingStatus)} />;
}
