/*
 * Pairs an uploader with a tick for sensitive files. A chosen file goes to `take`, which either
 * shows a refusal or passes the file up at once, with the tick as it stands at that moment.
 * Ticking afterwards changes nothing for a file already handed over.
 */
import { useState } from "react";
import { FileUploader } from "@/kit/files/FileUploader";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { fileRefusal, PAPERWORK_TYPES } from "./chosen-file";
import { useAdvancingLabels } from "./useAdvancingLabels";

/** Files in these hold bank or payment details. */
const SENSITIVE_SECTIONS = ["payment"];

interface AdvanceFileFieldProps {
  sectionKey: string;
  isUploading: boolean;
  onUpload: (file: File, isSensitive: boolean) => void;
  label: string;
}

/** Adds a file to a section of an advance. */
export function AdvanceFileField({ sectionKey, isUploading, onUpload, label }: AdvanceFileFieldProps) {
  const { t } = useAdvancingLabels();
  const [problem, setProblem] = useState<string>();
  // In such a section the box is ticked and locked, whatever `isMarked` holds.
  const isAlwaysSensitive = SENSITIVE_SECTIONS.includes(sectionKey);
  const [isMarked, setMarked] = useState(false);
  const isSensitive = isAlwaysSensitive || isMarked;

  function take(file: File) {
    const isRefused = !!fileRefusal(file);
    // An accepted file also clears the message that a refused one before it left behind.
    setProblem(isRefused ? t("files.tooBig", { name: file.name }) : undefined);
    if (!isRefused) onUpload(file, isSensitive);
  }
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <FileUploader
        title={label}
        subLabel={t("files.hint")}
        accept={PAPERWORK_TYPES}
        wrongType={(name) => t("files.wrongType", { name })}
        placeholderIcon="plus"
        placeholderIconSize={20}
        busy={isUploading}
        error={problem}
        onFileSelect={take}
      />
      <TwCheckbox
        label={t("files.sensitive")}
        checked={isSensitive}
        disabled={isAlwaysSensitive}
        onChange={({ target }) => setMarked(target.checked)}
      />
    </div>
  );
}
