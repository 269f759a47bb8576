/*
 * Lets a supplier choose one of its lists and a file, and passes both on. A file goes through
 * `take`, which either shows why it is refused or calls `onUpload` at once, so there is no
 * separate send step. The switch between lists appears from two lists on.
 */
import { useState } from "react";
import { fileRefusal, PAPERWORK_TYPES } from "@/artists/chosen-file";
import { FileUploader } from "@/kit/files/FileUploader";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { useEquipmentLabels } from "@/site/useEquipmentLabels";

interface SupplierQuoteUploadProps {
  /** The keys of those that the supplier can quote for. */
  lists: string[];
  busy: boolean;
  onUpload: (list: string, file: File) => void;
}

export function SupplierQuoteUpload({ lists, busy, onUpload }: SupplierQuoteUploadProps) {
  const { t } = useEquipmentLabels();
  // Needs at least one list, as the first key is read without a check.
  const [chosen, setChosen] = useState(lists[0]!);
  const [problem, setProblem] = useState<string>();
  // The choice outlives a change of `lists`: when the chosen key is gone from them, the first one
  // left is used.
  const list = lists.includes(chosen) ? chosen : lists[0]!;
  const wrongType = (name: string) => t("quotes.wrongType", { name });
  function take(file: File): void {
    const refusal = fileRefusal(file);
    // For a file that isn't refused this sets nothing to show, which clears the message about the
    // one before.
    setProblem(refusal === "file_too_big" ? t("quotes.tooBig", { name: file.name }) : refusal && wrongType(file.name));
    if (!refusal) onUpload(list, file);
  }
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      {lists.length > 1 && (
        <SegmentedSwitch
          size="small"
          wrap
          ariaLabel={t("quotes.whichList")}
          value={list}
          onChange={setChosen}
          options={lists.map((key) => ({ value: key, label: t(`lists.${key}`) }))}
        />
      )}
      <FileUploader
        title={t("quotes.upload")}
        subLabel={t("quotes.uploadHintPage")}
        accept={PAPERWORK_TYPES}
        wrongType={wrongType}
        placeholderIcon="plus"
        placeholderIconSize={20}
        busy={busy}
        error={problem}
        onFileSelect={take}
      />
    </div>
  );
}
