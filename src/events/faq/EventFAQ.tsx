/*
 * Shows an event's FAQ as sections that expand, with dialogs to name, list, edit, import and
 * delete. Data comes from one query, passes through useFaqOrder, and is drawn from there with
 * moves that aren't saved yet. The writes name the FAQ path as what they refresh. Listing or
 * deleting a section needs the saved order, so those go through withSavedSection first. Leaving
 * the route is guarded while the order has unsaved changes.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { DragArea } from "@/kit/drag/DragArea";
import { DropZone } from "@/kit/drag/DropZone";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { sentences } from "@/kit/values/sentences";
import { SortHistoryBar } from "@/tickets/SortHistoryBar";
import { deleteQuestion, deleteSection, faqsPath, faqsQuery, type FaqQuestion, type FaqSection } from "./faq-service";
import { SECTIONS_ZONE } from "./faq-order";
import { QuestionDialog, QuestionsDialog, SectionDialog, type QuestionTarget } from "./FaqDialogs";
import { FaqImportDialog } from "./FaqImportDialog";
import type { QuestionActions } from "./FaqQuestionRow";
import { FaqSectionItem } from "./FaqSectionItem";
import { useFaqOrder } from "./useFaqOrder";
import { usePublicToggles } from "./usePublicToggles";

export function EventFAQ() {
  const { t } = useTranslation("events", { keyPrefix: "faq" });
  const eventId = useOpenEvent().id;
  const faqs = useQuery(faqsQuery(eventId));
  const [expandedIds, setExpandedIds] = useState<string[]>([]);
  // Adds the id without looking whether it is there already. That does no harm, as closing a
  // section filters out every copy of its id.
  const expand = (id: string) => setExpandedIds((ids) => [...ids, id]);
  const order = useFaqOrder(eventId, faqs.data ?? [], expand);
  const { sections } = order;
  const toggles = usePublicToggles(eventId);
  const { confirm, dialog: confirmDialog } = useConfirm();
  // Undefined means closed, an empty object means a new section, and one with a section means
  // renaming it.
  const [naming, setNaming] = useState<{ section?: FaqSection }>();
  const [editing, setEditing] = useState<QuestionTarget>();
  // Holds the id and not the section, so the dialog draws the section from the current sections
  // and shows a change after a refresh.
  const [listedId, setListedId] = useState<string>();
  const [isImporting, setImporting] = useState(false);
  // Hidden while a section is being named. After a creation, listedId is set while the name dialog
  // is still open, and the questions of the new section appear once that has closed and the
  // section is among the loaded ones.
  const listed = !naming && sections.find(({ id }) => id === listedId);

  const refreshes = { path: faqsPath(eventId) };
  const removeQuestion = useWrite({
    write: ({ id }: FaqQuestion) => deleteQuestion(id),
    refreshes,
    confirm: {
      title: t("deleteQuestionTitle"),
      message: t("deleteQuestionConfirm"),
      confirmLabel: t("delete"),
      tone: "danger",
    },
    success: t("questionDeletedSuccess"),
  });
  // The value compared before deleting is the section's number of questions: one with 3 questions
  // yields [3], and one that is no longer there yields an empty list.
  const removeSection = useWrite({
    async write(section: FaqSection) {
      // What a colleague has written in it since would go with it.
      await checkUnchanged(faqsQuery(eventId), [section], (all) =>
        all.flatMap(({ id, questions }) => (id === section.id ? [questions.length] : [])),
      );
      return deleteSection(section.id);
    },
    refreshes,
    // Built from the section passed to start, so the warning can count its questions. With none,
    // the count is 0 and the warning is left out.
    confirm: ({ title, questions: { length: count } }) => ({
      title: t("confirmDeleteSectionTitle"),
      message: sentences(
        t("deleteSectionConfirm", { sectionTitle: title }),
        !!count && t("deleteQuestionsWarning", { count }),
      ),
      confirmLabel: t("deleteSection"),
      tone: "danger",
    }),
  });

  /** For what acts on a section as the server has it, which unsaved moves would disguise. */
  async function withSavedSection(sectionId: string, act: (section: FaqSection) => void) {
    const request = {
      title: t("confirmTitle"),
      message: t("confirmMessage"),
      confirmLabel: t("proceed"),
      cancelLabel: t("cancel"),
    };
    // Only asks when there are unsaved moves. Declining keeps them and skips the action.
    if (order.isChanged && !(await confirm(request))) return;
    // Has to come before the action, so that the page shows the saved order again while the action
    // works on the saved section.
    order.discard();
    // Looked up in the query's data, because order.sections may still hold the moved questions in
    // this render. A section that isn't there ends the action silently.
    const saved = faqs.data?.find(({ id }) => id === sectionId);
    if (saved) act(saved);
  }

  // Opens the section along with the form, so that the new question is in view once it is saved.
  function addQuestion(sectionId: string) {
    expand(sectionId);
    setEditing({ sectionId });
  }

  // Shared by the rows on the page and those in the questions dialog, so both act through the same
  // toggles and the same delete.
  const actions: QuestionActions = {
    ...toggles,
    // The form starts from the visibility that the toggles report, which may differ from the one
    // in the question as loaded.
    edit: (question) => setEditing({ question: { ...question, isPublic: toggles.isPublic(question) } }),
    remove: removeQuestion.start,
  };

  return (
    <DashboardSectionShell
      title={t("cardTitle")}
      subtitle={sections.length > 0 && t("sectionsCount", { count: sections.length })}
      width="focused"
      secondaryActions={[{ label: t("importButton"), startIcon: "upload", onClick: () => setImporting(true) }]}
      actions={
        <Button startIcon={<Icon name="plus" />} onClick={() => setNaming({})}>
          {t("createSection")}
        </Button>
      }
    >
      <LoadState
        of={faqs}
        empty={
          <EmptyState
            iconName="question"
            title={t("emptyTitle")}
            description={t("emptyMessage")}
            actions={
              <Button variant="tertiary" onClick={() => setNaming({})}>
                {t("emptyButtonText")}
              </Button>
            }
          />
        }
      >
        {() => (
          <SurfaceCard className="tw:p-0 tw:md:p-0">
            <DragArea onDragEnd={order.drop}>
              <DropZone as="ul" id={SECTIONS_ZONE} type="section" itemIds={sections.map(({ id }) => `section-${id}`)}>
                {sections.map((section, index) => {
                  const { id } = section;
                  // Expansion is kept by id, so a section stays open when it is moved to another
                  // place.
                  const isExpanded = expandedIds.includes(id);
                  return (
                    <FaqSectionItem
                      key={id}
                      {...{ section, index, isExpanded, actions }}
                      onToggle={() =>
                        isExpanded ? setExpandedIds(expandedIds.filter((other) => other !== id)) : expand(id)
                      }
                      onAdd={() => addQuestion(id)}
                      menu={[
                        { label: t("addQuestion"), onClick: () => addQuestion(id) },
                        {
                          label: t("sectionQuestionsLabel"),
                          // The questions dialog saves each move at once, so it mustn't start from
                          // an order with unsaved moves.
                          onClick: () => void withSavedSection(id, () => setListedId(id)),
                        },
                        { label: t("editName"), onClick: () => setNaming({ section }) },
                        {
                          label: t("deleteSection"),
                          variant: "danger",
                          // Hands over the saved section, whose number of questions is then used
                          // in both the confirmation and the check before deleting.
                          onClick: () => void withSavedSection(id, removeSection.start),
                        },
                      ]}
                    />
                  );
                })}
              </DropZone>
            </DragArea>
            <SortHistoryBar ordering={order} />
          </SurfaceCard>
        )}
      </LoadState>

      {naming && (
        <SectionDialog
          {...naming}
          {...{ eventId, sections }}
          onCreated={setListedId}
          onClose={() => setNaming(undefined)}
        />
      )}
      {listed && (
        <QuestionsDialog
          {...{ eventId, actions }}
          section={listed}
          onAdd={() => addQuestion(listed.id)}
          onClose={() => setListedId(undefined)}
        />
      )}
      {editing && <QuestionDialog eventId={eventId} target={editing} onClose={() => setEditing(undefined)} />}
      {isImporting && (
        <FaqImportDialog {...{ eventId, sections }} onCreated={expand} onClose={() => setImporting(false)} />
      )}
      {confirmDialog}
      {removeQuestion.dialog}
      {removeSection.dialog}
      <RouteLeavingGuard routerWillLeave={() => !order.isChanged} />
    </DashboardSectionShell>
  );
}
