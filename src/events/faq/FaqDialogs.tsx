/*
 * Provides the dialogs that create and edit FAQ sections and questions, and one that lists a
 * section's questions for sorting. The two forms serve both creating and editing: whether they
 * were given a saved item decides the texts, the starting values and which write runs. Edits send
 * only the changed fields, whereas a creation sends all of them. Each write names the event's FAQ
 * path to refresh, and the caller opens and closes the dialogs.
 */
import { useTranslation } from "react-i18next";
import { asListed } from "@/kernel/form/as-listed";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { SortableList } from "@/kit/drag/SortableList";
import { ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { EmptyState } from "@/kit/status/EmptyState";
import { labelled } from "@/kit/values/labelled";
import { createQuestion, createSection, faqsPath, faqsQuery, updateQuestions, updateSection } from "./faq-service";
import type { FaqQuestion, FaqSection, QuestionDraft, SectionDraft } from "./faq-service";
import { FaqFields } from "../FaqFields";
import { FaqQuestionRow, type QuestionActions } from "./FaqQuestionRow";

export interface FaqDialogProps {
  eventId: string;
  onClose: () => void;
}

export function SectionNameField({
  others,
  isNew,
  isFirst,
}: {
  /**
   * Must leave out the section being renamed, or its own name would count as taken.
   */
  others: FaqSection[];
  isNew: boolean;
  isFirst?: boolean;
}) {
  const { t } = useTranslation("events", { keyPrefix: "faq" });
  // Ignores case and outer spaces: with a section "Tickets" present, " tickets " is refused. The
  // name must come in trimmed, which the check below sees to.
  const isTaken = (name: string) => others.some(({ title }) => title.trim().toLowerCase() === name.toLowerCase());
  return (
    <TextField
      name="title"
      label={isNew ? t("nameOfSection") : t("sectionNameLabel")}
      placeholder={isNew ? t("nameOfSectionPlaceholder") : t("sectionNamePlaceholder")}
      required={t("required")}
      check={(name) => isTaken(name.trim()) && t("duplicateSectionName", { name: name.trim() })}
      isFirst={isFirst}
    />
  );
}

interface SectionDialogProps extends FaqDialogProps {
  /**
   * Left out for a new section.
   */
  section?: FaqSection;
  sections: FaqSection[];
  /**
   * Called after a creation, with undefined if that gave no section. It isn't called after a
   * rename.
   */
  onCreated: (sectionId?: string) => void;
}

export function SectionDialog({ eventId, section, sections, onCreated, onClose }: SectionDialogProps) {
  const { t } = useTranslation("events", { keyPrefix: "faq" });
  const refreshes = { path: faqsPath(eventId) };
  const create = useWrite({
    write: (draft: SectionDraft, attempt) => createSection(eventId, draft, attempt),
    refreshes,
  });
  const update = useWrite({
    // The assertion on section holds because onSubmit calls update only when there is one.
    write: (changes: Partial<SectionDraft>) => updateSection(eventId, section!.id, changes),
    refreshes,
    success: t("sectionUpdatedSuccess"),
  });
  return (
    <FormDialog
      title={section ? t("editSectionNameTitle") : t("createFaqSectionTitle")}
      submitLabel={section ? t("save") : t("createSection")}
      initialValues={{ id: section?.id ?? "", title: section?.title ?? "", isPublic: section?.isPublic ?? true }}
      now={asListed(faqsQuery(eventId), section, ({ title, isPublic }) => ({ title, isPublic }))}
      onSubmit={async ({ title, isPublic }, { changes }) => {
        // The changes may lack a title, for instance when only the visibility was switched, so
        // they go through trimmed instead of being read by name.
        if (section) await update(trimmed(changes));
        else onCreated((await create({ title: title.trim(), isPublic }))?.id);
      }}
      onClose={onClose}
    >
      <SectionNameField others={sections.filter(({ id }) => id !== section?.id)} isNew={!section} isFirst />
      <ToggleField name="isPublic" label={t("public")} />
    </FormDialog>
  );
}

/**
 * Trims the texts and leaves other values, such as isPublic, as they are. It adds no fields, so a
 * partial draft stays partial.
 */
const trimmed = <Draft extends object>(draft: Draft) =>
  Object.fromEntries(
    Object.entries(draft).map(([name, value]) => [name, typeof value === "string" ? value.trim() : value]),
  ) as Draft;

/** What the question dialog is about: a new question of a section, or a saved one. */
export type QuestionTarget = { sectionId: string; question?: never } | { question: FaqQuestion };

export function QuestionDialog({ eventId, target, onClose }: FaqDialogProps & { target: QuestionTarget }) {
  const { t } = useTranslation("events", { keyPrefix: "faq" });
  // Can be read from either kind of target, since the one for a new question declares it as never.
  // Undefined therefore means a new question.
  const { question } = target;
  // One write for both cases. An edit goes to updateQuestions as a list of one, with the id set
  // after the draft's fields; a new question needs the id of its section instead.
  const save = useWrite({
    write: (draft: Partial<QuestionDraft>, attempt): Promise<unknown> =>
      target.question
        ? updateQuestions(eventId, [{ ...draft, id: target.question.id }])
        : createQuestion(target.sectionId, draft, attempt),
    refreshes: { path: faqsPath(eventId) },
    success: question ? undefined : t("questionCreatedSuccess"),
  });
  // The same query as the page's, but its select flattens the sections into one list of questions,
  // so that asListed can be given a question just as SectionDialog gives it a section.
  const questions = {
    ...faqsQuery(eventId),
    select: (sections: FaqSection[]) => sections.flatMap((section) => section.questions),
  };
  // Only a saved question has a draft place, which is named by its id. The title and content are
  // listed together as undivided.
  return (
    <FormDialog
      title={question ? t("editQuestion") : t("createQuestion")}
      submitLabel={question ? t("update") : t("createQuestion")}
      initialValues={{
        title: question?.title ?? "",
        content: question?.content ?? "",
        isPublic: question?.isPublic ?? true,
      }}
      draftPlace={question && `faq-question/${question.id}`}
      undivided={[["title", "content"]]}
      now={asListed(questions, question, ({ title, content, isPublic }) => ({ title, content, isPublic }))}
      onSubmit={(values, { changes }) => save(trimmed(question ? changes : values))}
      onClose={onClose}
    >
      <FaqFields question="title" answer="content" isFirst />
      <ToggleField name="isPublic" label={t("public")} />
    </FormDialog>
  );
}

interface QuestionsDialogProps extends FaqDialogProps {
  /**
   * The caller passes the current section on each render, so that a refresh after a write shows in
   * the open dialog.
   */
  section: FaqSection;
  actions: QuestionActions;
  onAdd: () => void;
}

/** One section's questions by themselves. A move in here is saved at once. */
export function QuestionsDialog({ eventId, section, actions, onAdd, onClose }: QuestionsDialogProps) {
  const { t } = useTranslation("events", { keyPrefix: "faq" });
  // Takes the questions in their new order and numbers them from 1, but sends just those whose
  // number changes. If A, B and C have 1, 2 and 3 and the last two swap, A is left out while C is
  // sent with 2 and B with 3.
  const sort = useWrite({
    write(questions: FaqQuestion[]) {
      const places = questions.map(({ id }, at) => ({ id, sortOrder: at + 1 }));
      return updateQuestions(
        eventId,
        places.filter(({ sortOrder }, at) => questions[at]?.sortOrder !== sortOrder),
      );
    },
    refreshes: { path: faqsPath(eventId) },
  });
  // The list prefers the write's pendingInput to the section's questions, so a moved row needn't
  // jump back during the save. A further move while one is pending is ignored, as its numbers
  // would rest on an order that isn't saved yet.
  return (
    <BaseModal
      isOpen
      size="lg"
      title={labelled(t("questionsModalTitle"), section.title || t("untitledSection"))}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("close")}
          </Button>
          <Button onClick={onAdd}>{t("addQuestion")}</Button>
        </>
      }
    >
      {section.questions.length ? (
        <SortableList
          aria-label={t("sectionQuestionsLabel")}
          items={sort.pendingInput ?? section.questions}
          getItemId={({ id }) => id}
          getItemLabel={({ title }) => title}
          onReorder={(questions) => sort.isPending || sort.start(questions)}
          renderItem={(question, { handle }) => (
            <FaqQuestionRow question={question} handle={handle} actions={actions} />
          )}
        />
      ) : (
        <EmptyState iconName="question" title={t("noQuestionsYet")} description={t("noQuestionsYetMessage")} />
      )}
    </BaseModal>
  );
}
