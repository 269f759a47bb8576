/*
 * Shows one risk in full in a side drawer, with its score, status, description, mitigations and
 * details. Everything is read from the `risk` passed in, so the drawer follows whatever the parent
 * hands down and keeps no copy. Those who may edit also get a footer, where Edit goes back to the
 * parent and the status steps come from `useRiskSteps`.
 */
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { RecordPeople } from "@/workspace/RecordPeople";
import { StepButtons } from "@/workspace/StepButtons";
import { useStaffingLabels } from "../rota/useStaffingLabels";
import type { Risk } from "./risks";
import { RiskScore } from "./RiskScore";
import { useRiskSteps } from "./useRiskSteps";

interface RiskDrawerProps {
  risk: Risk;
  /**
   * When false the whole footer is left out, so neither the edit button nor the status steps are
   * drawn.
   */
  mayEdit: boolean;
  onEdit: () => void;
  onClose: () => void;
}

export function RiskDrawer({ risk, mayEdit, onEdit, onClose }: RiskDrawerProps) {
  const { t, format, categoryLabel } = useStaffingLabels();
  // The hook gives back a function, which is then asked for the steps of this one risk. The
  // buttons count as waiting only while the status is "open".
  const stepsOf = useRiskSteps();
  // An empty description leaves no paragraph behind, while an empty list of mitigations shows a
  // dash under its heading. The mitigations are keyed by place because two of them may have the
  // same words. The ratings are numbers that pick their text, so a likelihood of 4 reads
  // `risks.likelihood.4`.
  const { title, description, mitigations, likelihood, impact } = risk;
  return (
    <Drawer
      open
      isBodyTabStop
      title={title}
      panelClassName="tw:w-[520px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        mayEdit && (
          <>
            <Button variant="tertiary" onClick={onEdit}>
              {t("actions.edit")}
            </Button>
            <StepButtons data-confirms isWaiting={risk.status === "open"} steps={stepsOf(risk)} />
          </>
        )
      }
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <RiskScore risk={risk} />
        <StatusBadge status={risk.status} texts="eventStaffing:riskStatuses" exceptions={{ accepted: "orin" }} />
        {risk.source === "orin" && <Badge variant="tertiary" text={t("risks.fromOrin")} />}
      </div>
      {description && <p className="tw:wrap-anywhere tw:whitespace-pre-line">{description}</p>}
      <section>
        <h3 className="tw:mb-1 tw:text-sm tw:font-normal tw:text-ink-soft">{t("risks.form.mitigations")}</h3>
        {mitigations.length ? (
          <ul className="tw:flex tw:list-disc tw:flex-col tw:gap-1 tw:pl-5">
            {mitigations.map((action, place) => (
              <li key={place} className="tw:wrap-anywhere">
                {action}
              </li>
            ))}
          </ul>
        ) : (
          "—"
        )}
      </section>
      <DefinitionList>
        <DefinitionItem label={t("risks.form.likelihood")}>{t(`risks.likelihood.${likelihood}`)}</DefinitionItem>
        <DefinitionItem label={t("risks.form.impact")}>{t(`risks.impact.${impact}`)}</DefinitionItem>
        <DefinitionItem label={t("risks.form.category")}>{categoryLabel(risk.category)}</DefinitionItem>
        <DefinitionItem label={t("risks.columns.owner")}>{risk.ownerName || t("risks.noOwner")}</DefinitionItem>
        <DefinitionItem label={t("risks.columns.review")}>{format.venueDay(risk.reviewDate)}</DefinitionItem>
      </DefinitionList>
      <RecordPeople namesOwner kind="risk" id={risk.id} label={title} version={risk.version} />
    </Drawer>
  );
}
