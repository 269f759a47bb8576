/*
 * Wraps the editor of a stage's rules in a section that starts open when the stage already has a
 * rule.
 */
import { useTranslation } from "react-i18next";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { StageRulesEditor } from "@/people/StageRulesEditor";
import type { StageRecord } from "../stages";

interface StageRuleFieldsProps {
  /** As it was opened: the fields stand open where it has rules. */
  stage: StageRecord;
  defaultChangeover?: number;
}

export function StageRuleFields({ stage, defaultChangeover }: StageRuleFieldsProps) {
  const { t } = useTranslation("eventRunningOrder");
  // A changeover of 0 minutes counts as a rule, since only null means none; for the opening and
  // closing times, an empty value counts as none too.
  const hasRules = stage.minChangeoverMinutes !== null || !!stage.opensAt || !!stage.closesAt;
  return (
    <CollapsibleSection title={t("stageFields.title")} defaultOpen={hasRules}>
      <StageRulesEditor idPrefix={`stage-${stage.id}`} defaultChangeover={defaultChangeover} />
    </CollapsibleSection>
  );
}
