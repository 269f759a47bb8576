/*
 * Shows the rules of an event as a list, each with the description that describeSitePlanRule makes
 * of it, or a line of text when there are none. Those who can edit get a menu on each row and a
 * form below the list for adding a rule. The row menu either hands the rule to removeRule or notes
 * its id, upon which RuleForm opens for it. Writes go through useSiteMapActions, while the list
 * itself comes in as a prop, so a change shows here once the parent passes new rules.
 */
import { useState } from "react";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { sitePlanWalkthrough } from "@/kit/walkthrough/definitions/site";
import type { SiteMapData } from "../site-map";
import { RuleForm } from "./RuleForm";
import { useSiteMapActions, type SitePlanRule } from "./site-plan";
import { describeSitePlanRule, type SitePlanLabelContext } from "./site-plan-texts";

interface RulesPanelProps {
  eventId: string;
  rules: readonly SitePlanRule[];
  data: SiteMapData;
  context: SitePlanLabelContext;
  canEdit: boolean;
}

/** The event team's rules in its own words, each with how Orin reads it. */
export function RulesPanel({ eventId, rules, data, context, canEdit }: RulesPanelProps) {
  const { t } = context;
  const { addRule, removeRule } = useSiteMapActions(eventId);
  // The id is kept, not the rule, so that RuleForm gets the rule as it now stands in the list.
  // Once the rule is gone from the list, find gives undefined and the form goes away with it.
  const [correctedId, setCorrectedId] = useState<string>();
  const corrected = rules.find(({ id }) => id === correctedId);

  return (
    <Card title={t("rules.title")} subtitle={t("rules.hint")} data-walkthrough={sitePlanWalkthrough.anchors.rules}>
      <div className="tw:flex tw:flex-col tw:gap-3">
        {rules.length ? (
          <RecordList>
            {rules.map((rule) => (
              <RecordRow
                key={rule.id}
                title={rule.text}
                notes={describeSitePlanRule(rule, context)}
                rowMenu={
                  canEdit && [
                    { label: t("edit.title"), onClick: () => setCorrectedId(rule.id) },
                    { label: t("actions.remove"), variant: "danger", onClick: () => removeRule.start(rule) },
                  ]
                }
              />
            ))}
          </RecordList>
        ) : (
          <p className="tw:text-ink-soft">{t("rules.empty")}</p>
        )}
        {canEdit && (
          <Form
            clearsOnSubmit
            initialValues={{ text: "" }}
            onSubmit={({ text }) => addRule(text.trim())}
            aria-label={t("rules.add")}
          >
            <TextField name="text" label={t("rules.new")} placeholder={t("rules.placeholder")} required />
            <SubmitButton variant="tertiary" className="tw:self-start">
              {t("rules.add")}
            </SubmitButton>
          </Form>
        )}
      </div>
      {corrected && (
        <RuleForm
          eventId={eventId}
          rule={corrected}
          data={data}
          context={context}
          onClose={() => setCorrectedId(undefined)}
        />
      )}
    </Card>
  );
}
