/*
 * Draws the wizard's two opening screens: one to describe an event or pick a template, the other
 * to answer that template's questions and edit its rows. Both keep their progress in the form's
 * `start` value, so it outlasts a move from one to the other, and both read descriptions through
 * useDescriptionReader. The template's rows are worked out from its answers and edits on each
 * render. They enter the form's own values only when takeTemplate succeeds, which then leads on to
 * the basics.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { currencySymbol } from "@/kernel/format/currencies";
import { isStaffUser } from "@/kernel/roles/roles";
import { useAppSelector } from "@/kernel/store/store";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Callout } from "@/kit/status/Callout";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Icon } from "@/kit/icons/Icon";
import {
  eventWizardTemplateQuestionsWalkthrough,
  eventWizardTemplateWalkthrough,
} from "@/kit/walkthrough/definitions/events";
import { WalkthroughTrigger } from "@/kit/walkthrough/WalkthroughTrigger";
import { BrandField } from "../basics/BrandField";
import { useWizardBrands } from "../basics/useWizardBrands";
import { Problem } from "../Problem";
import { formatRowPrice } from "../rows/row-texts";
import { validateTemplateRows } from "../rows/row-checks";
import type { Stage } from "../steps";
import { applyEventTemplate } from "../templates/apply-template";
import { findEventTemplate } from "../templates/catalogue";
import { NO_EDITS } from "../templates/edits";
import { recommendTemplates } from "../templates/recommend";
import { defaultAnswers, QUESTION, type EventTemplate } from "../templates/template";
import { useCommunityTemplates, useEventTemplateSuggestion } from "../templates/template-service";
import { optionLabel, templateTagline, templateTitle } from "../templates/template-texts";
import { buildWizardValuesFromTemplate, withoutTemplate } from "../templates/template-values";
import { useWizardFields } from "../wizard-form";
import { withAnswer } from "./choice";
import { NO_START, sendMessage, type Start } from "./conversation";
import { DescriptionBox } from "./DescriptionBox";
import { TemplateGallery } from "./TemplateGallery";
import { TemplateQuestions } from "./TemplateQuestions";
import { TemplateRowEditor } from "./TemplateRowEditor";
import { TemplateSummary } from "./TemplateSummary";

interface Props {
  currencyCode: string;
  goTo: (stage: Stage) => void;
}

/** What both screens need to read a description. */
function useDescriptionReader(currencyCode: string) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const community = useCommunityTemplates();
  // Looked up by the brand in the form, so another brand there brings other keywords to the
  // reading of a description.
  const suggestion = useEventTemplateSuggestion(useWizardFields().values.brandId).data;
  const currency = { code: currencyCode, symbol: currencySymbol(currencyCode, format.locale) };
  const formatPrice = (amount: string | number) => formatRowPrice(amount, currencyCode, format);
  // Returns the next `start` and stores nothing; the caller decides what to keep of it. `chosen`
  // is passed only when the organiser picks a template by hand. The gallery hands in a `start`
  // with its choice cleared, the template screen one with the present choice, so that a message
  // there can build on it.
  const read = (start: Start, chosen?: EventTemplate) => {
    const { data: communityTemplates } = community;
    const context = { t, currency, formatPrice, formatList: format.and, communityTemplates };
    return sendMessage(start, { ...context, brandKeywords: suggestion?.keywords }, chosen);
  };
  return { read, community, suggestion, formatPrice };
}

interface Unfinished {
  onContinue: () => void;
  onDiscard: () => void;
}

/**
 * Offers to go on with the event found in the form or to drop it. It changes nothing itself: both
 * outcomes are left to the callbacks.
 */
function UnfinishedEvent({ onContinue, onDiscard }: Unfinished) {
  const { t } = useTranslation("events");
  const { confirm, dialog } = useConfirm();
  const { displayName } = useWizardFields().values;
  const name = displayName || t("wizard.untitledEvent");
  const confirmLabel = t("wizard.templateGallery.discardFound");

  async function discard() {
    // onDiscard runs only after a yes in the dialog, which names the event so that it is clear
    // what would be lost.
    if (await confirm({ title: t("details.discardQuestion"), message: name, confirmLabel, tone: "danger" }))
      onDiscard();
  }

  return (
    <Callout>
      {t("guestStart.pending.homePrompt", { name })}
      <div className="tw:flex tw:gap-2">
        <Button size="sm" variant="tertiary" onClick={() => void discard()}>
          {confirmLabel}
        </Button>
        <Button size="sm" onClick={onContinue}>
          {t("guestStart.pending.homeAction")}
        </Button>
      </div>
      {dialog}
    </Callout>
  );
}

interface GalleryProps extends Props {
  /** An earlier event that was left so. */
  unfinished?: Unfinished;
}

/**
 * Works with two views of the same state. `start` is what the form holds, and typing changes only
 * its message, so an earlier choice is not lost. `fresh` is what the description box shows and
 * what gets read, as if no template had been chosen yet.
 */
export function GalleryScreen({ currencyCode, goTo, unfinished }: GalleryProps) {
  const { t } = useTranslation("events");
  const { values, updateField, updateFields } = useWizardFields();
  const { read, community, suggestion } = useDescriptionReader(currencyCode);
  const isStaff = useAppSelector((state) => isStaffUser(state.auth.user));
  // With a single brand there is nothing to pick, so the brand field shows only for staff or for
  // more than one brand.
  const { brands } = useWizardBrands();
  const { start } = values;
  // A template chosen earlier waits with its answers, unless it is chosen again for a new description.
  const fresh = { ...start, choice: NO_START.choice, turn: start.turn?.templateId ? undefined : start.turn };

  // Moves on only if the reading settled on a template. Otherwise the reply is stored for the box
  // to show, and the screen stays.
  function send() {
    const next = read(fresh);
    // `next` comes from `fresh` and so has no template; putting `start.choice` back keeps an
    // earlier template's answers and edits waiting.
    if (!next.choice.templateId) return updateField("start", { ...next, choice: start.choice });
    updateField("start", next);
    goTo("template");
  }

  function select(templateId: string) {
    const template = findEventTemplate(templateId, community.data);
    const hasMessage = start.message.trim() !== "";
    // Choosing the same template again normally just returns to it, answers and edits intact. It
    // starts over only if a description has been sent since that matched no template, and there is
    // still text in the box. Another template always starts over.
    if (template && (templateId !== start.choice.templateId || (fresh.turn && hasMessage))) {
      const choice = { templateId, answers: defaultAnswers(template, currencyCode) };
      // With text in the box, the description is read for this template. Without any, the
      // template's default answers are taken and the last reply is dropped.
      updateField("start", hasMessage ? read(fresh, template) : { message: "", choice });
    }
    goTo("template");
  }

  function startFromScratch() {
    updateFields(withoutTemplate(values));
    goTo("basics");
  }

  return (
    <DashboardSectionShell
      className="tw:md:gap-7"
      title={t("wizard.templateGallery.pageTitle")}
      subtitle={t("wizard.templateGallery.pageSubtitle")}
    >
      <WalkthroughTrigger config={eventWizardTemplateWalkthrough} />
      {unfinished && <UnfinishedEvent {...unfinished} />}
      <div className="tw:flex tw:flex-col tw:gap-4">
        {(isStaff || brands.length > 1) && (
          <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-2 tw:font-medium">
            {t("wizard.templateGallery.brandPicker.prompt")}
            <BrandField className="tw:w-full tw:font-normal tw:sm:w-80" />
          </div>
        )}
        <DescriptionBox start={fresh} onType={(message) => updateField("start", { ...start, message })} onSend={send} />
      </div>
      <TemplateGallery
        communityTemplates={community.data}
        suggestion={suggestion}
        highlightedIds={recommendTemplates(start.message, 1, suggestion?.keywords).map(({ template }) => template.id)}
        busy={community.isLoading}
        onSelectTemplate={select}
        onStartFromScratch={startFromScratch}
      />
    </DashboardSectionShell>
  );
}

/**
 * Each change to an answer, a row or the message goes into `start`, and the rows and summary are
 * derived from it again. Only hasTried is the screen's own state, so leaving the screen forgets
 * that errors were shown.
 */
export function TemplateScreen({ template, currencyCode, goTo }: Props & { template: EventTemplate }) {
  const { t } = useTranslation("events");
  const { values, updateField, updateFields } = useWizardFields();
  const { read, formatPrice } = useDescriptionReader(currencyCode);
  const [hasTried, setHasTried] = useState(false);
  const { start } = values;
  const { answers, edits = NO_EDITS } = start.choice;
  // Builds on the `start` of this render, so things that change together must go in one call: a
  // second call would put back what the first had changed.
  const change = (changes: Partial<Start>) => updateField("start", { ...start, ...changes });

  const applied = applyEventTemplate(template, answers, t, edits);
  // Made without the form's values as `base`, since this result is only checked; takeTemplate
  // builds the one that is stored.
  const build = () => buildWizardValuesFromTemplate(template, answers, t, { currencyCode, edits }).values;
  // A function, so that the check runs only when needed: on a press of the button, and on each
  // render after the first try, which lets messages go as their causes are mended.
  const problemsOf = () => validateTemplateRows(build(), { currencyCode, fundlarkEnabled: false }, t);

  function takeTemplate() {
    // Comes before the early return, as a failed try is just when the questions and the list of
    // problems have to show their errors.
    setHasTried(true);
    // An answer held as the text "NaN" stops the template as well, even when the rows built from
    // the answers show no problem. A ticket price of "10k" is refused with a message at its
    // question.
    if (problemsOf().length > 0 || Object.values(answers).includes("NaN")) return;
    // Here the form's present values go in as `base`, because the result is written back to the
    // form.
    updateFields(buildWizardValuesFromTemplate(template, answers, t, { currencyCode, edits, base: values }).values);
    goTo("basics");
  }

  const suggested = start.turn?.suggestedStrategyId;
  // Nothing is offered once the suggested strategy is the current answer, so taking it makes the
  // offer vanish. The reply above stays, because only `choice` is replaced.
  const offer = suggested && suggested !== answers[QUESTION.strategy] && (
    <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
      {t("wizard.assistant.suggestStrategy", { option: optionLabel({ id: QUESTION.strategy }, { id: suggested }, t) })}
      <Button
        variant="tertiary"
        size="xs"
        onClick={() => change({ choice: withAnswer(template, start.choice, QUESTION.strategy, suggested) })}
      >
        {t("wizard.assistant.takeSuggestion")}
      </Button>
    </p>
  );

  return (
    <DashboardSectionShell
      title={templateTitle(template, t)}
      subtitle={templateTagline(template, t)}
      actions={
        <Button variant="tertiary" startIcon={<Icon name="chevron-left" />} onClick={() => goTo("gallery")}>
          {t("wizard.templateGallery.allTemplates")}
        </Button>
      }
    >
      <WalkthroughTrigger config={eventWizardTemplateQuestionsWalkthrough} />
      <div className="tw:flex tw:flex-col tw:gap-4 tw:xl:grid tw:xl:grid-cols-[minmax(0,1fr)_320px] tw:xl:items-start">
        <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
          <DescriptionBox
            start={start.turn?.templateId ? start : { ...start, turn: undefined }}
            offer={offer}
            onType={(message) => change({ message })}
            onSend={() => updateField("start", read(start))}
          />
          <TemplateQuestions
            template={template}
            choice={start.choice}
            currency={currencyCode}
            showsErrors={hasTried}
            onChange={(choice) => change({ choice })}
          />
          <TemplateRowEditor
            applied={applied}
            edits={edits}
            currency={currencyCode}
            onChange={(edited) => change({ choice: { ...start.choice, edits: edited } })}
          />
        </div>
        <div className="tw:sticky tw:top-6 tw:flex tw:flex-col tw:gap-3 tw:max-xl:contents">
          <TemplateSummary template={template} applied={applied} formatPrice={formatPrice} />
          <div
            data-save-bar
            data-walkthrough="wizard-template-use"
            className="tw:flex tw:flex-col tw:gap-2 tw:max-xl:sticky tw:max-xl:bottom-0 tw:max-xl:z-(--z-sticky) tw:max-xl:-mx-4 tw:max-xl:-mb-10 tw:max-xl:bg-surface tw:max-xl:px-4 tw:max-xl:py-3 tw:max-xl:shadow-floating"
          >
            {hasTried && <Problem messages={problemsOf()} />}
            <Button size="lg" fullWidth onClick={takeTemplate}>
              {t("wizard.templateGallery.use")}
            </Button>
            <p className="tw:text-center tw:text-sm tw:text-ink-faint tw:max-xl:hidden">
              {t("wizard.templateGallery.useHint")}
            </p>
          </div>
        </div>
      </div>
    </DashboardSectionShell>
  );
}
