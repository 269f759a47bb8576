/*
 * Provides the form fields that upload a profile document. The shared inner field checks the file,
 * stores it through the function in `UploadContext` and shows progress and problems; its two
 * wrappers differ in where the stored id goes, either into the field itself or into a list of
 * attachments by tag. Without a provider above, the upload is rejected and the field shows a
 * problem.
 */
import { createContext, useContext, useState } from "react";
import { useTranslation } from "react-i18next";
import { failureCode } from "@/kernel/api/failures";
import { acceptsFile } from "@/kit/files/accepts-file";
import { FileUploader } from "@/kit/files/FileUploader";
import { FormControl } from "@/kit/form/FormControl";
import { useField, useForm } from "@/kit/form/useForm";
import type { Attachment } from "./profile";
import type { DocumentSubject } from "./profile-service";
import { inWords } from "./profile-values";

const ACCEPTED = ".pdf,.png,.jpg,.jpeg";
/**
 * 10,485,760 bytes. A file of exactly this size is still accepted.
 */
const MAX_BYTES = 10 * 1024 * 1024;

type Upload = (file: File, subject: DocumentSubject) => Promise<{ publicId: string; filename: string }>;

/** How the document fields below it store a file. */
export const UploadContext = createContext<Upload>(() => Promise.reject(new Error("Nothing stores documents here")));

/**
 * Returns the end of a translation key under `problems`, or undefined for a file that may be
 * uploaded.
 */
function problemOfFile(file: File): string | undefined {
  if (!acceptsFile(file, ACCEPTED)) return "unsupported";
  if (file.size === 0) return "empty";
  return file.size > MAX_BYTES ? "tooLarge" : undefined;
}

interface Props extends DocumentSubject {
  name: string;
  label: string;
  hint?: string;
  required?: boolean;
  disabled?: boolean;
  /**
   * Called with true as an upload starts and with false when it ends, whether or not it succeeded.
   * A file refused beforehand causes no call.
   */
  onUploading?: (isUploading: boolean) => void;
}

function ProfileDocumentField(props: Props & { isOnFile: boolean; onStored: (id: string) => void }) {
  // What remains in `subject` goes to the upload as it is. A new prop for display must be taken
  // out here, or it would be sent along.
  const { name, label, hint, required, disabled, onUploading, isOnFile, onStored, ...subject } = props;
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile.documents" });
  const upload = useContext(UploadContext);
  const [isUploading, setIsUploading] = useState(false);
  const [fileName, setFileName] = useState<string>();
  const [problem, setProblem] = useState<string>();
  // The check gives a message for as long as an upload runs, when the form doesn't have the new id
  // yet.
  const field = useField(name, () => isUploading && t("stillUploading"));

  async function store(file: File) {
    // Also clears the problem of an earlier attempt, as a good file gives undefined.
    setProblem(problemOfFile(file));
    if (problemOfFile(file)) return;
    setIsUploading(true);
    onUploading?.(true);
    try {
      const stored = await upload(file, subject);
      setFileName(stored.filename || file.name);
      onStored(stored.publicId);
    } catch (failure) {
      // The failure ends here and isn't thrown on, so the two lines after the block run in both
      // cases and the field doesn't stay busy.
      setProblem(failureCode(failure) === "DOCUMENT_STORAGE_NOT_CONFIGURED" ? "unavailable" : "failed");
    }
    setIsUploading(false);
    onUploading?.(false);
  }

  // The file's name is known only if it was stored since this field was mounted; a document from
  // before gets a general text.
  const held = isOnFile && (fileName ? t("fileAdded", { name: fileName }) : t("onFile"));
  // A problem with the file comes before the form's own error, which may be no more than that the
  // document is missing.
  const error = problem ? t(`problems.${problem}`) : field.error;
  return (
    <FormControl {...{ label, hint, required, error }} data-field-name={name} htmlFor={field.id}>
      <FileUploader
        id={field.id}
        accept={ACCEPTED}
        filetype="archive"
        placeholderIcon={isOnFile ? "tick-circle" : undefined}
        title={t(isOnFile ? "replaceFile" : "addFile")}
        subLabel={t("fileHint")}
        busy={isUploading}
        disabled={disabled}
        onFileSelect={store}
      />
      <output className="tw:text-sm tw:wrap-anywhere tw:text-ink-soft">{isUploading ? t("uploading") : held}</output>
    </FormControl>
  );
}

/** The form holds the stored document's id. */
export function ProfileUploadField(props: Props) {
  const { value, set } = useField<string>(props.name);
  return <ProfileDocumentField {...props} isOnFile={!!value} onStored={set} />;
}

/** One tag's document in the list of attachments at `name`. */
export function AttachmentField({ name, ...props }: Omit<Props, "label" | "hint">) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile" });
  const { tag } = props;
  // The field at `name` is the whole list. The inner field gets a name of its own made with the
  // tag, so several tags can share one list without sharing a field name.
  const { value: held } = useField<Attachment[]>(name);
  const { change } = useForm();
  // Storing replaces the entry with the same tag: [A, B] with a new A becomes [B, new A]. The
  // updater works on the list as it is when the upload ends, so another one that finished
  // meanwhile isn't lost.
  return (
    <ProfileDocumentField
      {...props}
      name={`${name}.${tag}`}
      label={t(`documentTags.${tag}`, { defaultValue: inWords(tag) })}
      hint={t(`documentTagHints.${tag}`, { defaultValue: t("documentTagHints.SUPPORTIVE_OTHER") })}
      isOnFile={held.some(({ local_tag }) => local_tag === tag)}
      onStored={(id) =>
        change<Attachment[]>(name, (now) => [
          ...now.filter(({ local_tag }) => local_tag !== tag),
          { document_id: id, local_tag: tag },
        ])
      }
    />
  );
}
