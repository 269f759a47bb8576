/*
 * Turns an uploaded document into a new FAQ section, all inside one form dialog. DocumentReader
 * sends the chosen file to extractQuestions and patches the answer into the form that FormDialog
 * holds, then calls onRead, which reveals the name field and the editable rows. Nothing is stored
 * until the user submits: then useWrite runs createSection, and the id of the new section goes to
 * onCreated. Reading and submitting are separate requests, so a failed reading shows its problem
 * beside the uploader and leaves the form as it was.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus, isOutcomeUnknown } from "@/kernel/api/failures";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { FileUploader } from "@/kit/files/FileUploader";
import { RowsField } from "@/kit/form/RowsField";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { createSection, extractQuestions, faqsPath, type FaqSection } from "./faq-service";
import { FaqFields } from "../FaqFields";
import { SectionNameField, type FaqDialogProps } from "./FaqDialogs";

/**
 * Comes to 15,728,640 bytes. A file of exactly this size still passes, because the check asks for
 * more than that.
 */
const MOST_BYTES = 15 * 1024 ** 2;
const DOCUMENTS = [".docx", ".doc", ".pdf", ".txt", ".md", "image/*"];

interface Import {
  title: string;
  questions: { title: string; content: string }[];
}

interface FaqImportDialogProps extends FaqDialogProps {
  sections: FaqSection[];
  onCreated: (sectionId: string) => void;
}

/** Drafts questions from a document. Once reviewed they become a section of their own, each of them hidden. */
export function FaqImportDialog({ eventId, sections, onCreated, onClose }: FaqImportDialogProps) {
  const { t } = useTranslation("events", { keyPrefix: "faq" });
  const add = useWrite({
    write({ title, questions }: Import, attempt) {
      // Trimming happens at submit, so the form keeps the text as it was typed.
      const drafts = questions.map((each) => ({
        title: each.title.trim(),
        content: each.content.trim(),
        isPublic: false,
      }));
      return createSection(eventId, { title: title.trim(), isPublic: true, questions: drafts }, attempt);
    },
    // The write can succeed without a readable section in the answer; onCreated is then skipped,
    // as there is no id to hand on.
    onSuccess: (section) => section && onCreated(section.id),
    refreshes: { path: faqsPath(eventId) },
    success: (_, { questions }) => t("importSuccess", { count: questions.length }),
  });
  // Goes to true once and never back. If a second document fails or holds no questions, those of
  // the first stay in the form and can still be submitted.
  const [hasQuestions, setHasQuestions] = useState(false);
  return (
    <FormDialog<Import>
      size="lg"
      title={t("importTitle")}
      draftName={false}
      initialValues={{ title: "", questions: [] }}
      submitLabel={({ questions }) => (hasQuestions ? t("importAdd", { count: questions.length }) : t("importButton"))}
      isSubmitDisabled={!hasQuestions}
      onSubmit={add}
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{t("importIntro")}</p>
      <DocumentReader eventId={eventId} onRead={() => setHasQuestions(true)} />
      {hasQuestions && (
        <>
          <Callout iconName="info">{t("importDraftNote")}</Callout>
          <SectionNameField others={sections} isNew />
          <RowsField name="questions" min={1} newRow={{ title: "", content: "" }} addLabel={t("addQuestion")}>
            {(at) => <FaqFields question={`${at}.title`} answer={`${at}.content`} />}
          </RowsField>
        </>
      )}
    </FormDialog>
  );
}

/**
 * Has to be rendered inside the FormDialog, since useForm gives it that dialog's values to read
 * and patch.
 */
function DocumentReader({ eventId, onRead }: { eventId: string; onRead: () => void }) {
  const { t } = useTranslation("events", { keyPrefix: "faq" });
  const form = useForm<Import>();
  const [reading, setReading] = useState<string>();
  const [problem, setProblem] = useState<string>();

  async function read(file: File) {
    if (file.size > MOST_BYTES) return setProblem(t("importTooLarge"));
    setProblem(undefined);
    setReading(file.name);
    try {
      const questions = await extractQuestions(eventId, file);
      if (!questions.length) setProblem(t("importNothingFound"));
      else {
        // Questions from an earlier document are replaced, but a title that is already there
        // stays. An empty title is taken from the file name without its last extension: "Guest
        // info.v2.pdf" gives "Guest info.v2".
        form.patch({ questions, ...(!form.values.title && { title: file.name.replace(/\.\w+$/, "") }) });
        onRead();
      }
    } catch (failure) {
      const status = failureStatus(failure);
      // A 504, or a failure without any status whose outcome is unknown, counts as a timeout. A
      // 413 gets the same message as the size check above.
      const isLate = status === 504 || (!status && isOutcomeUnknown(failure));
      setProblem(status === 413 ? t("importTooLarge") : isLate ? t("importTimeout") : t("importGenericError"));
    }
    // Reached after success and failure alike, because the catch swallows the error. Without it
    // the loading panel would stay in place of the uploader.
    setReading(undefined);
  }

  // Replacing the uploader also keeps a second file from being chosen while one is being read.
  if (reading) return <LoadingPanel rows={2} title={t("importExtracting", { name: reading })} />;
  return (
    <>
      <FileUploader
        filetype="archive"
        accept={DOCUMENTS}
        title={form.values.questions.length ? t("importChooseDifferent") : t("importChooseFile")}
        subLabel={t("importFileTypes")}
        onFileSelect={(file) => void read(file)}
      />
      {problem && (
        <Callout role="alert" iconName="error-circle">
          {problem}
        </Callout>
      )}
    </>
  );
}
