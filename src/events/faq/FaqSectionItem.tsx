/*
 * Renders one FAQ section as a list item that can be dragged itself and is at the same time a drop
 * zone for questions. The header button opens and shuts it through the parent, which holds the
 * expanded state; the questions and the add button are rendered only while it is open. Drag ids
 * and zone ids made here come back in the drop result, where afterDrop in faq-order turns them
 * into a new order.
 */
import { useTranslation } from "react-i18next";
import { RowMenu, type Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { DragHandle, DragItem, DropZone } from "@/kit/drag/DropZone";
import { Caret } from "@/kit/icons/Caret";
import { Icon } from "@/kit/icons/Icon";
import type { FaqSection } from "./faq-service";
import { questionsZone } from "./faq-order";
import { FaqQuestionRow, type QuestionActions } from "./FaqQuestionRow";

interface FaqSectionItemProps {
  section: FaqSection;
  /**
   * The section's position in the order as shown, not in the saved one. afterDrop finds the
   * section by this position, so index 1 makes the zone "questions-1", which stands for the second
   * section. A stale index would send a question to the wrong section.
   */
  index: number;
  isExpanded: boolean;
  onToggle: () => void;
  onAdd: () => void;
  /**
   * Put together by the parent, unlike the questions' menu, which each row builds from the
   * actions.
   */
  menu: Actions;
  actions: QuestionActions;
}

/** A section with its questions. It takes a dragged question while it is shut, too. */
export function FaqSectionItem({ section, index, isExpanded, onToggle, onAdd, menu, actions }: FaqSectionItemProps) {
  const { t } = useTranslation("events", { keyPrefix: "faq" });
  const title = section.title || t("untitledSection");
  // Counted from the full list, so the header tells the right number while the section is shut.
  const count = section.questions.length;
  // The zone's item ids and the rendered rows both come from this list, which keeps them in step.
  // A shut section has neither, yet its zone is still mounted.
  const shown = isExpanded ? section.questions : [];
  return (
    <DragItem as="li" dragId={`section-${section.id}`} label={title} className="tw:border-line tw:not-first:border-t">
      <DropZone
        as="section"
        id={questionsZone(index)}
        type="question"
        aria-label={title}
        itemIds={shown.map(({ id }) => id)}
        className="tw:px-3 tw:md:px-4"
      >
        <div className="tw:flex tw:items-center tw:gap-2 tw:py-3">
          <DragHandle />
          <h2 className="tw:min-w-0 tw:flex-1 tw:text-base">
            <button
              type="button"
              aria-expanded={isExpanded}
              onClick={onToggle}
              className="tw:flex tw:w-full tw:items-center tw:gap-2 tw:text-left"
            >
              <span className="tw:min-w-0 tw:grow">
                <span className="tw:block tw:font-semibold tw:wrap-anywhere">{title}</span>
                <span className="tw:block tw:text-sm tw:font-normal tw:text-ink-soft">
                  {count ? t("questionCount", { count }) : t("noQuestions")}
                </span>
              </span>
              {!section.isPublic && <Badge variant="silver" text={t("hidden")} />}
              <Caret isOpen={isExpanded} />
            </button>
          </h2>
          <RowMenu name={title} actions={menu} />
        </div>
        {isExpanded && (
          <div className="tw:flex tw:flex-col tw:gap-2 tw:pb-4 tw:md:pl-8">
            {shown.map((question) => (
              <DragItem key={question.id} dragId={question.id} label={question.title}>
                <FaqQuestionRow question={question} handle={<DragHandle />} actions={actions} />
              </DragItem>
            ))}
            <Button variant="tertiary" size="sm" fitContent startIcon={<Icon name="plus" />} onClick={onAdd}>
              {t("addQuestion")}
            </Button>
          </div>
        )}
      </DropZone>
    </DragItem>
  );
}
