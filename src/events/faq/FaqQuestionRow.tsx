/*
 * Shows one question as a row: a drag handle, a button with the title and the start of the answer,
 * a switch for its visibility and a menu. The row keeps no state of its own; it asks the given
 * actions for the switch's position and reports clicks back to them with the whole question.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { RowMenu } from "@/kit/actions/Actions";
import { Toggle } from "@/kit/inputs/Toggle";
import { labelled } from "@/kit/values/labelled";
import type { FaqQuestion } from "./faq-service";

export interface QuestionActions {
  /**
   * Asked for instead of reading question.isPublic, so that a switch can show a wish that isn't
   * saved yet.
   */
  isPublic: (question: FaqQuestion) => boolean;
  toggle: (question: FaqQuestion, isPublic: boolean) => void;
  edit: (question: FaqQuestion) => void;
  remove: (question: FaqQuestion) => void;
}

interface FaqQuestionRowProps {
  question: FaqQuestion;
  /**
   * Comes from the parent, which owns the dragging.
   */
  handle: ReactNode;
  actions: QuestionActions;
}

export function FaqQuestionRow({ question, handle, actions }: FaqQuestionRowProps) {
  const { t } = useTranslation("events", { keyPrefix: "faq" });
  const title = question.title || t("untitledQuestion");
  return (
    <div className="tw:flex tw:items-center tw:gap-2 tw:rounded-card tw:border tw:border-line tw:bg-surface tw:p-2">
      {handle}
      <button type="button" className="tw:min-w-0 tw:flex-1 tw:text-left" onClick={() => actions.edit(question)}>
        <span className="tw:block tw:font-medium tw:wrap-anywhere">{title}</span>
        <span className="tw:line-clamp-2 tw:text-sm tw:wrap-anywhere tw:text-ink-soft">
          {question.content || t("noAnswer")}
        </span>
      </button>
      <span aria-hidden className="tw:text-sm tw:text-ink-soft tw:max-sm:hidden">
        {t("public")}
      </span>
      <Toggle
        className="tw:shrink-0"
        aria-label={labelled(t("public"), title)}
        data-confirms
        checked={actions.isPublic(question)}
        onChange={(_, isOn) => actions.toggle(question, isOn)}
      />
      <RowMenu
        name={title}
        actions={[
          { label: t("editQuestion"), onClick: () => actions.edit(question) },
          { label: t("delete"), variant: "danger", onClick: () => actions.remove(question) },
        ]}
      />
    </div>
  );
}
