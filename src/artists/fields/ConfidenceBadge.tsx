import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";

const CERTAIN = 0.95;
const DOUBTFUL = 0.8;

/** How sure Orin is of what she has read; nothing once she is nearly certain. */
export function ConfidenceBadge({ confidence }: { confidence?: number | null }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "fields" });
  if (typeof confidence !== "number" || confidence >= CERTAIN) return null;
  const percent = Math.round(confidence * 100);
  return (
    <OverlayTrigger tooltip={t("confidenceHint", { percent })}>
      <Badge size="small" variant={confidence < DOUBTFUL ? "pending" : "silver"} text={t("confidence", { percent })} />
    </OverlayTrigger>
  );
}
