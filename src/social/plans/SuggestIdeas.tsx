/*
 * Asks the assistant for dated ideas over a plan's days and lets the user choose which of them
 * become items of the plan. The answer goes up through `onSuggested`, each idea with a fresh
 * request key; the dialog takes such ideas as a prop, saves the ticked ones one after another and
 * reports each through `onAdded`. Neither component holds the list itself, so it is up to the
 * parent to take an added idea out of it.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { newRequestKey, requestKeyHeader } from "@/kernel/api/request-key";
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

/** One of the assistant's ideas, which comes into the plan once, however often it is tried. */
export interface SuggestedIdea extends ContentPlanDraftItem {
  /**
   * Made once, when the answer arrives, and sent as the request key with each try to save this
   * idea. It is also the checkbox value in the dialog.
   */
  key: string;
}

interface SuggestIdeasProps {
  brandId: string;
  plan: ContentPlan;
  onSuggested: (ideas: SuggestedIdea[]) => void;
}

/** Has the assistant write ideas for the plan's days. */
export function SuggestIdeas({ brandId, plan, onSuggested }: SuggestIdeasProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan.suggest" });
  const write = useContentAssistant(brandId, "content_plan", useAssistantWords());
  const { eventId, brief, startsOn, endsOn } = plan;
  function ask() {
    // For a plan from 2027-05-01 to 2027-05-10, asking on 2027-05-04 starts at that day. Asking on
    // 2027-04-20 or 2027-05-12 keeps 2027-05-01, so the range never starts after its end.
    const today = toDayText(new Date());
    // Days that have gone by need no ideas any more.
    const from = startsOn < today && today <= endsOn ? today : startsOn;
    write({ eventId: eventId ?? undefined, brief, startsOn: from, endsOn }).then(
      ({ result }) => onSuggested(result.items.map((idea) => ({ ...idea, key: newRequestKey() }))),
      () => {},
    );
  }
  return (
    <Button
      variant="tertiary"
      startIcon={<Icon name="intelligence" size={16} />}
      isLoading={write.isPending}
      onClick={ask}
    >
      {t("action")}
    </Button>
  );
}

interface SuggestedIdeasProps {
  address: PlanAddress;
  /** Those that aren't in the plan yet. */
  ideas: SuggestedIdea[];
  /**
   * Called after each single save and before the next one starts, so ideas saved ahead of a
   * failure are reported too.
   */
  onAdded: (idea: SuggestedIdea) => void;
  onClose: () => void;
}

/** The user takes some of them. */
export function SuggestedIdeas({ address: { brandId, planId }, ideas, onAdded, onClose }: SuggestedIdeasProps) {
  const { t: plan } = useTranslation("socialPublish", { keyPrefix: "plan" });
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan.suggest" });
  const { t: kindName } = useTranslation("socialPublish", { keyPrefix: "composer.mediaKinds" });
  const format = useFormat();
  const add = useWrite({
    async write(taken: SuggestedIdea[]) {
      // One at a time: if the third of five fails, the first two are saved and reported, and the
      // last two aren't sent.
      for (const idea of taken) {
        // The spread carries `key` along, but the service picks the fields it sends, so the key
        // travels in the header only.
        const input = { ...idea, status: "idea", assigneeCustomerId: null } as const;
        await ContentPlansService.createItem(brandId, planId, input, { headers: requestKeyHeader(idea.key) });
        onAdded(idea);
      }
    },
    refreshes: { path: planPath(brandId, planId) },
    success: (_, { length }) => t("added", { count: length }),
    failure: t("failed"),
  });
  // Kept from the first render, so the form's start values don't change while `ideas` shrinks.
  const [initialValues] = useState({ chosen: ideas.map(({ key }) => key) });
  // `chosen` may still name ideas that were added and have left `ideas`. Filtering the current
  // list drops them, so after two of five are saved and taken out, the button counts three and a
  // new try sends three.
  const takenOf = ({ chosen }: typeof initialValues) => ideas.filter(({ key }) => chosen.includes(key));
  return (
    <FormDialog
      size="lg"
      title={t("title")}
      draftName={false}
      initialValues={initialValues}
      submitLabel={(values) => t("add", { count: takenOf(values).length })}
      isSubmitDisabled={(values) => !takenOf(values).length}
      onSubmit={(values) => add(takenOf(values))}
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{t("intro")}</p>
      <CheckboxGroupField
        name="chosen"
        options={ideas.map(({ key, plannedOn, phase, mediaKind, title, concept }) => ({
          value: key,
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
