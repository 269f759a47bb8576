import { useState } from "react";
import { useTranslation } from "react-i18next";
import { requestKeyHeader } from "@/kernel/api/request-key";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { toDayText } from "@/kernel/format/dates";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { CheckboxGroupField } from "@/kit/form/fields";
import { Icon } from "@/kit/icons/Icon";
import type { ContentPlanDraftItem } from "./content-assistant";
import { useAssistantWords } from "../publish/composer/CaptionAssistant";
import { useContentAssistant } from "./useContentAssistant";
import { ContentPlansService, planPath, type ContentPlan } from "./content-plan";
import type { PlanAddress } from "./plan-cache";

interface SuggestIdeasProps {
  address: PlanAddress;
  plan: ContentPlan;
}

/** Has the assistant write ideas for the plan's days, of which the user takes some. */
export function SuggestIdeas({ address, plan }: SuggestIdeasProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan.suggest" });
  const [ideas, setIdeas] = useState<ContentPlanDraftItem[]>();
  const write = useContentAssistant(address.brandId, "content_plan", useAssistantWords());
  const { eventId, brief, startsOn, endsOn } = plan;
  function ask() {
    const today = toDayText(new Date());
    // Days that have gone by need no ideas any more.
    const from = startsOn < today && today <= endsOn ? today : startsOn;
    write({ eventId: eventId ?? undefined, brief, startsOn: from, endsOn }).then(
      ({ result }) => setIdeas(result.items),
      () => {},
    );
  }
  return (
    <>
      <Button
        variant="tertiary"
        startIcon={<Icon name="intelligence" size={16} />}
        isLoading={write.isPending}
        onClick={ask}
      >
        {t("action")}
      </Button>
      {ideas && <SuggestedIdeas address={address} ideas={ideas} onClose={() => setIdeas(undefined)} />}
    </>
  );
}

interface SuggestedIdeasProps {
  address: PlanAddress;
  ideas: ContentPlanDraftItem[];
  onClose: () => void;
}

function SuggestedIdeas({ address: { brandId, planId }, ideas, onClose }: SuggestedIdeasProps) {
  const { t: plan } = useTranslation("socialPublish", { keyPrefix: "plan" });
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan.suggest" });
  const { t: kindName } = useTranslation("socialPublish", { keyPrefix: "composer.mediaKinds" });
  const format = useFormat();
  const add = useWrite({
    async write(chosen: ContentPlanDraftItem[], { key }) {
      for (const [place, idea] of chosen.entries()) {
        const input = { ...idea, status: "idea", assigneeCustomerId: null } as const;
        await ContentPlansService.createItem(brandId, planId, input, { headers: requestKeyHeader(`${key}-${place}`) });
      }
    },
    refreshes: { path: planPath(brandId, planId) },
    success: (_, { length }) => t("added", { count: length }),
    failure: t("failed"),
  });
  return (
    <FormDialog
      size="lg"
      title={t("title")}
      draftName={false}
      initialValues={{ chosen: ideas.map((_, place) => String(place)) }}
      submitLabel={({ chosen }) => t("add", { count: chosen.length })}
      isSubmitDisabled={({ chosen }) => !chosen.length}
      onSubmit={({ chosen }) => add(ideas.filter((_, place) => chosen.includes(String(place))))}
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{t("intro")}</p>
      <CheckboxGroupField
        name="chosen"
        options={ideas.map(({ plannedOn, phase, mediaKind, title, concept }, place) => ({
          value: String(place),
          label: (
            <>
              <span className="tw:block tw:font-medium">{title}</span>
              <span className="tw:block">{concept}</span>
              <span className="tw:block tw:text-sm tw:text-ink-soft">
                {[format.day(plannedOn), plan(`phases.${phase}`), kindName(mediaKind)].join(" · ")}
              </span>
            </>
          ),
        }))}
      />
    </FormDialog>
  );
}
