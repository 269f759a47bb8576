/*
 * Asks a template's questions and turns each reply into a new choice for the parent, which holds
 * the state. Questions are sorted by kind: the strategy as large tiles, figures as inputs, other
 * single choices as chips, and toggles as extras. Replies go through withAnswer or toggleExtra, so
 * row edits are adjusted along with the answers. The one thing remembered here is the choice as it
 * stood when a figure field got the focus.
 */
import { useRef, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { FigureInput, useFigureRefusal } from "@/kernel/form/FigureInput";
import { FormControl } from "@/kit/form/FormControl";
import { Icon } from "@/kit/icons/Icon";
import { SelectableTile } from "@/kit/inputs/SelectableTile";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import type { InterpreterState } from "../interpreter/interpretation";
import { pickBestForCapacityOption } from "../templates/apply-template";
import { effectiveAnswer, QUESTION, strategyQuestion, structureTickets } from "../templates/template";
import type { EventTemplate, TemplateQuestion } from "../templates/template";
import { optionLabel, questionLabel } from "../templates/template-texts";
import { isExtraOn, toggleExtra, withAnswer } from "./choice";

interface Props {
  template: EventTemplate;
  choice: InterpreterState;
  currency: string;
  /** Says which figures can't be read. */
  showsErrors: boolean;
  /**
   * Gets the whole next choice, not a difference, so the parent can put it in place of the old
   * one.
   */
  onChange: (choice: InterpreterState) => void;
}

export function TemplateQuestions({ template, choice, currency, showsErrors, onChange }: Props) {
  const { t } = useTranslation("events");
  const { answers } = choice;
  // Hooks can't be called inside the map below, so the texts for both kinds are fetched up front.
  // One is shown when showsErrors is set and the answer is the text "NaN"; an empty answer brings
  // up no error here.
  const refusals = { money: useFigureRefusal({ currency }), number: useFigureRefusal({}) };
  // A room for 1 person, on the way to 150, must not leave its marks on the rows.
  const entered = useRef<InterpreterState>(undefined);
  // While a figure is being typed, each keystroke starts again from the choice at focus, not from
  // the previous keystroke's result. Typing 150 applies "1", "15" and "150" to the same starting
  // point, so only the last one counts. After blur the snapshot is gone and answers build on the
  // current choice.
  const answer = (question: TemplateQuestion, given: string) =>
    onChange(withAnswer(template, entered.current ?? choice, question.id, given));
  // Keeps the order of the template's questions, whatever the order of the kinds asked for.
  const ofKind = (...kinds: TemplateQuestion["kind"][]) =>
    template.questions.filter(({ kind }) => kinds.includes(kind));
  // Free tickets stay free, whatever the price.
  const isPriced = structureTickets(template, answers).some(({ price }) => typeof price === "object");
  // Only the question with the price id is dropped when no ticket row takes its price from an
  // answer; other money questions stay.
  const figures = ofKind("money", "number").filter(({ id }) => isPriced || id !== QUESTION.price);
  const strategy = strategyQuestion(template);
  // The strategy has its own block of tiles above, so it is taken out here to keep it from showing
  // twice.
  const lists = ofKind("single").filter((question) => question !== strategy);
  // An answer not given yet makes this NaN, and an empty one makes it 0; both are passed on as
  // they are.
  const capacity = Number(answers[QUESTION.capacity]);
  // Compared by identity with the strategy's options, so the label appears only on the very object
  // returned here.
  const best = pickBestForCapacityOption(template, capacity, answers);

  return (
    <SurfaceCard as="section" className="tw:flex tw:flex-col tw:gap-5">
      {strategy && (
        <Question label={questionLabel(strategy.id, t)} anchor="wizard-template-strategy">
          <div className="tw:grid tw:w-full tw:gap-2 tw:md:auto-cols-fr tw:md:grid-flow-col">
            {strategy.options.map((option) => (
              <SelectableTile
                key={option.id}
                selected={effectiveAnswer(strategy, answers) === option.id}
                onClick={() => answer(strategy, option.id)}
                className="tw:flex-col tw:items-start tw:gap-1 tw:p-3"
              >
                <span className="tw:font-medium">{optionLabel(strategy, option, t)}</span>
                <span className="tw:text-sm tw:text-ink-soft">
                  {option.tickets?.map((row) => row.name ?? t(row.nameKey)).join(" · ")}
                </span>
                {option === best && (
                  <span className="tw:text-xs tw:font-medium tw:text-positive">
                    {t("wizard.templateGallery.bestFor", { count: capacity })}
                  </span>
                )}
              </SelectableTile>
            ))}
          </div>
        </Question>
      )}
      <div data-walkthrough="wizard-template-figures" className="tw:grid tw:grid-cols-2 tw:items-end tw:gap-3">
        {figures.map((question) => (
          <FormControl
            key={question.id}
            label={questionLabel(question.id, t)}
            htmlFor={`template-${question.id}`}
            error={
              showsErrors && answers[question.id] === "NaN" && refusals[question.kind === "money" ? "money" : "number"]
            }
          >
            <FigureInput
              id={`template-${question.id}`}
              {...(question.kind === "money" ? { currency } : { startIcon: <Icon name="users" /> })}
              value={answers[question.id] ?? ""}
              onFocus={() => (entered.current = choice)}
              onBlur={() => (entered.current = undefined)}
              onChange={(figure) => answer(question, figure)}
            />
          </FormControl>
        ))}
      </div>
      {lists.map((question) => (
        <Question key={question.id} label={questionLabel(question.id, t)}>
          {question.options.map((option) => (
            <SelectableTile
              key={option.id}
              variant="chip"
              selected={effectiveAnswer(question, answers) === option.id}
              onClick={() => answer(question, option.id)}
            >
              {optionLabel(question, option, t)}
            </SelectableTile>
          ))}
        </Question>
      ))}
      <Question label={t("wizard.templateGallery.extras")}>
        {ofKind("toggle").map((extra) => (
          <SelectableTile
            key={extra.id}
            variant="chip"
            selected={isExtraOn(extra, choice)}
            onClick={() => onChange(toggleExtra(template, choice, extra))}
          >
            <Icon name={isExtraOn(extra, choice) ? "check" : "plus"} size={14} />
            {questionLabel(extra.id, t)}
          </SelectableTile>
        ))}
      </Question>
    </SurfaceCard>
  );
}

/**
 * Groups the tiles of one question in a fieldset, whose legend names the group for assistive
 * technology. Without an anchor the walkthrough attribute is left off.
 */
function Question({ label, anchor, children }: { label: string; anchor?: string; children: ReactNode }) {
  return (
    <fieldset data-walkthrough={anchor} className="tw:min-w-0 tw:border-0">
      <legend className="tw:mb-2 tw:border-0 tw:text-sm tw:font-medium">{label}</legend>
      <div className="tw:flex tw:flex-wrap tw:gap-2">{children}</div>
    </fieldset>
  );
}
