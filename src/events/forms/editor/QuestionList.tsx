/*
 * Shows the questions of a form, or of one repeat section in it, as sortable cards that fold, with
 * a menu that adds more. The list itself lives in the form under `name`: adding, moving, dragging
 * and removing each write a whole new array there. A card holds the question's `QuestionFields`,
 * and for a repeat section these hold another `QuestionList`, bound to the section's own
 * questions. What is kept here is just which question was added last and which cards are open.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { RowMenu, type Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Menu, MenuEntry } from "@/kit/actions/Menu";
import { onReveal } from "@/kit/browser/reveal";
import { SortableList } from "@/kit/drag/SortableList";
import { useField } from "@/kit/form/useForm";
import { Caret } from "@/kit/icons/Caret";
import { Icon } from "@/kit/icons/Icon";
import { Fold } from "@/kit/layout/Fold";
import { kindOf, newQuestion, REPEATABLE_TYPES, TYPE_GROUPS, type FormQuestion } from "../questions";
import { QuestionFields } from "./QuestionFields";

interface QuestionListProps {
  /**
   * Passed to `newQuestion` for what is added, and on to the lists of repeat sections.
   */
  currency: string;
  /** The name in the form of the repeat section whose questions these are. */
  section?: string;
}

export function QuestionList({ currency, section }: QuestionListProps) {
  const { t } = useTranslation("eventForms");
  // For the section "fields.2" this is "fields.2.fields"; without a section it is the form's own
  // list.
  const name = section ? `${section}.fields` : "fields";
  const { value: questions = [], set } = useField<FormQuestion[] | undefined>(name);
  // The name of the question that this list added last. Its card starts open, while the others
  // start folded.
  const [addedName, setAddedName] = useState<string>();
  // Takes the question out first and then inserts it into the shortened list: with A, B, C,
  // `move(0, 1)` leaves B, C and puts A at 1, giving B, A, C. `questions` itself isn't changed, so
  // `questions[from]` can still be read. Both places must lie within the list, which the menu sees
  // to by leaving out "up" on the first card and "down" on the last.
  const move = (from: number, to: number) => set(questions.toSpliced(from, 1).toSpliced(to, 0, questions[from]!));

  // Sets the name together with the list, so that the new card is drawn with `isNew` from the
  // start. A card reads it just once, when it mounts, and would stay folded if the name came
  // later.
  function add(kind: string) {
    const question = newQuestion(kind, currency);
    setAddedName(question.name);
    set([...questions, question]);
  }

  return (
    <>
      <div data-walkthrough={section ? undefined : "event-forms-questions"}>
        {!questions.length && <p className="tw:text-ink-soft">{t("questions.emptyBody")}</p>}
        <SortableList
          aria-label={t("questions.title")}
          items={questions}
          getItemId={(question, index) => question.name || index}
          getItemLabel={({ label }) => label}
          onReorder={(next) => set(next)}
          renderItem={(question, { index, handle }) => (
            <QuestionCard
              question={question}
              handle={handle}
              isNew={question.name === addedName}
              menu={[
                index > 0 && { label: t("questions.moveUp"), onClick: () => move(index, index - 1) },
                index < questions.length - 1 && {
                  label: t("questions.moveDown"),
                  onClick: () => move(index, index + 1),
                },
                !question.disabled && {
                  label: t("actions.remove"),
                  variant: "danger",
                  // Takes out the question and nothing else. A rule elsewhere that refers to it
                  // stays, and `findFormProblems` reports it as "ruleAbove".
                  onClick: () => set(questions.toSpliced(index, 1)),
                },
              ]}
            >
              <QuestionFields
                at={`${name}.${index}`}
                question={question}
                earlier={section ? undefined : questions.slice(0, index)}
                isNew={question.name === addedName}
              >
                {kindOf(question) === "repeat" && <QuestionList currency={currency} section={`${name}.${index}`} />}
              </QuestionFields>
            </QuestionCard>
          )}
        />
      </div>
      <Menu
        placement="bottom-start"
        className="tw:sm:grid tw:sm:max-w-none tw:sm:grid-cols-2"
        trigger={
          <Button
            variant="tertiary"
            fitContent
            startIcon={<Icon name="plus" />}
            data-walkthrough={section ? undefined : "event-forms-add"}
          >
            {section ? t("questions.addToSection") : t("actions.addQuestion")}
          </Button>
        }
      >
        {Object.entries(TYPE_GROUPS).map(([group, all]) => {
          // A repeat section takes a limited set of kinds. A group that has none of them is left
          // out with its heading.
          const kinds = all.filter((kind) => !section || REPEATABLE_TYPES.includes(kind));
          return (
            kinds.length > 0 && (
              <fieldset key={group}>
                <legend className="tw:px-2.5 tw:pt-2 tw:pb-1 tw:text-xs tw:font-medium tw:text-ink-faint">
                  {t(`typeGroups.${group}`)}
                </legend>
                {kinds.map((kind) => (
                  <MenuEntry key={kind} onClick={() => add(kind)}>
                    {t(`types.${kind}`)}
                  </MenuEntry>
                ))}
              </fieldset>
            )
          );
        })}
      </Menu>
    </>
  );
}

interface QuestionCardProps {
  question: FormQuestion;
  handle: ReactNode;
  menu: Actions;
  isNew: boolean;
  children: ReactNode;
}

/**
 * Draws one question as a header with its title, facts and menu above a fold with its fields. A
 * disabled question can be opened and moved like the others, but shows a notice in place of its
 * fields and has no entry for removal.
 */
function QuestionCard({ question, handle, menu, isNew, children }: QuestionCardProps) {
  const { t, i18n } = useTranslation("eventForms");
  // `isNew` sets just the starting state. When another question is added later, this card stays as
  // the user left it.
  const [isOpen, setOpen] = useState(isNew);
  const kind = kindOf(question);
  const title = question.label || t("questions.untitled");
  // A kind without a translation, such as one from a newer server, is shown by its raw name.
  // Entries that don't apply are false and drop out before the facts are joined.
  const facts = [
    i18n.exists(`eventForms:types.${kind}`) ? t(`types.${kind}`) : kind,
    question.required && t("common:required"),
    !!question.settings.rules?.length && t("rules.when"),
  ];
  return (
    <div ref={onReveal(() => setOpen(true))} className="tw:rounded-card tw:border tw:border-line tw:bg-surface">
      <div className="tw:flex tw:items-center tw:gap-2 tw:p-2">
        {handle}
        <button
          type="button"
          aria-expanded={isOpen}
          onClick={() => setOpen(!isOpen)}
          className="tw:flex tw:min-w-0 tw:flex-1 tw:items-center tw:gap-2 tw:text-left"
        >
          <span className="tw:min-w-0 tw:grow">
            <span className="tw:block tw:truncate tw:font-medium">{title}</span>
            <span className="tw:block tw:text-sm tw:text-ink-soft">{facts.filter(Boolean).join(" · ")}</span>
          </span>
          <Caret isOpen={isOpen} />
        </button>
        <RowMenu name={title} actions={menu} />
      </div>
      <Fold isOpen={isOpen} className="tw:flex tw:flex-col tw:gap-4 tw:border-t tw:border-line tw:p-3 tw:md:p-4">
        {question.disabled ? <p className="tw:text-ink-soft">{t("question.locked")}</p> : children}
      </Fold>
    </div>
  );
}
