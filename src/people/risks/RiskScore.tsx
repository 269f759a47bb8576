/*
 * Shows a risk's score and band in a badge, with the two ratings behind them in the tooltip.
 */
import { Badge } from "@/kit/badges/Badge";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { useStaffingLabels } from "../rota/useStaffingLabels";
import { BAND_LOOKS, bandOf, scoreOf, type Risk } from "./risks";

/** How bad a risk is, as "15 · High". */
export function RiskScore({ risk }: { risk: Pick<Risk, "likelihood" | "impact"> }) {
  const { t } = useStaffingLabels();
  // Picks both the badge's look and its word: ratings of 3 and 5 score 15, which is "high".
  const band = bandOf(risk);
  return (
    <OverlayTrigger tooltip={t("risks.likelihoodImpact", { likelihood: risk.likelihood, impact: risk.impact })}>
      <span className="tw:inline-flex">
        <Badge variant={BAND_LOOKS[band]} text={`${scoreOf(risk)} · ${t(`riskBands.${band}`)}`} />
      </span>
    </OverlayTrigger>
  );
}
