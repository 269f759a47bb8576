/*
 * Lets the user pick an act and a kind and then drop a file, which is uploaded at once without a
 * separate submit button. The act and the kind therefore have to be chosen before the file, and
 * the drop area stays disabled until there is an act. A successful upload and a file that was
 * already added both end in `onAdded` with a paper's id; any other failure is told under the drop
 * area. `PaperDrop`, the drop area with its error text, is exported for other sections to use.
 */
import { useState } from "react";
import { claimFailure } from "@/kernel/form/untold-failures";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { FileUploader } from "@/kit/files/FileUploader";
import { FormControl } from "@/kit/form/FormControl";
import { showToast } from "@/kit/popups/toast";
import { Select } from "@/kit/select/Select";
import { fileRefusal, PAPERWORK_TYPES } from "../chosen-file";
import { PAPER_KINDS, type PaperworkAct } from "./papers";
import { usePaperworkActions } from "./usePaperworkActions";
import { alreadyAddedId, usePaperworkLabels } from "./usePaperworkLabels";

/**
 * The option for leaving the kind open. It has to stay falsy, because `add` relies on that to send
 * null in its place.
 */
const ORIN_DECIDES = "";

interface AddPaperworkFileDialogProps {
  eventId: string;
  /** Those with a booking. */
  acts: PaperworkAct[];
  defaultBookingId: string;
  onClose: () => void;
  onAdded: (paperId: string) => void;
}

export function AddPaperworkFileDialog(props: AddPaperworkFileDialogProps) {
  const { eventId, acts, defaultBookingId, onClose, onAdded } = props;
  const { t, kindLabel } = usePaperworkLabels();
  const { addFile } = usePaperworkActions(eventId);
  // A booking given by the caller wins. Without one, a sole act is chosen beforehand, as there is
  // nothing to decide; with two or more acts the field starts unchosen. This is read on the first
  // render only, so later changes to the props do not move the choice.
  const [bookingId, setBookingId] = useState(
    defaultBookingId || (acts.length === 1 ? (acts[0]?.talentBookingId ?? "") : ""),
  );
  const [kind, setKind] = useState(ORIN_DECIDES);
  const [error, setError] = useState<string>();

  const actOptions = acts.map(({ talentBookingId, performerName }) => ({
    value: talentBookingId ?? "",
    label: performerName || t("paperwork.unmatched"),
  }));
  const kindOptions = [
    { value: ORIN_DECIDES, label: t("paperwork.add.letOrinTell") },
    ...PAPER_KINDS.map((value) => ({ value, label: kindLabel(value) })),
  ];

  // Checks the file before the act, so a refused file is reported first even if both are wrong.
  // Setting the error on each try also clears the one left from the try before.
  async function add(file: File) {
    const refusal = fileRefusal(file) ?? (bookingId ? undefined : "choose_act");
    setError(refusal && t(`paperwork.errors.${refusal}`));
    if (refusal) return;
    try {
      onAdded((await addFile({ file, bookingId, kind: kind || null })).id);
    } catch (failure) {
      // The failure is claimed before it is known which kind it is, so this happens for an already
      // added file too, even though these words are then not shown.
      const words = claimFailure(failure);
      // When the failure carries the id of a paper that exists already, the user gets a warning
      // and is taken on to that paper, as if it had just been added.
      const known = alreadyAddedId(failure);
      if (!known) return setError(words);
      showToast(t("paperwork.errors.already_added"), "warning");
      onAdded(known);
    }
  }
  return (
    <BaseModal
      isOpen
      title={t("paperwork.add.title")}
      onClose={onClose}
      actions={
        <Button variant="tertiary" disabled={addFile.isPending} onClick={onClose}>
          {t("actions.back")}
        </Button>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <FormControl label={t("paperwork.add.act")} htmlFor="paperwork-add-act">
          <Select
            id="paperwork-add-act"
            placeholder={t("paperwork.add.chooseAct")}
            options={actOptions}
            value={actOptions.find(({ value }) => value === bookingId) ?? null}
            onChange={(option) => setBookingId(option?.value ?? "")}
          />
        </FormControl>
        <FormControl label={t("paperwork.add.kind")} hint={t("paperwork.add.kindHint")} htmlFor="paperwork-add-kind">
          <Select
            id="paperwork-add-kind"
            options={kindOptions}
            value={kindOptions.find(({ value }) => value === kind) ?? null}
            onChange={(option) => setKind(option?.value ?? ORIN_DECIDES)}
          />
        </FormControl>
        <PaperDrop
          label={t("paperwork.add.file")}
          hint={t("paperwork.add.fileHint")}
          error={error}
          isBusy={addFile.isPending}
          disabled={!bookingId}
          onFile={(file) => void add(file)}
        />
      </div>
    </BaseModal>
  );
}

interface PaperDropProps {
  label: string;
  hint: string;
  /**
   * Does two things when set: it marks the uploader as faulty and shows the text below it as an
   * alert.
   */
  error?: string;
  isBusy: boolean;
  disabled?: boolean;
  onFile: (file: File) => void;
}

/** Takes one file, and says under it why it was refused. */
export const PaperDrop = ({ label, hint, error, isBusy, disabled, onFile }: PaperDropProps) => (
  <div>
    <FileUploader
      title={label}
      subLabel={hint}
      accept={PAPERWORK_TYPES}
      placeholderIcon="plus"
      busy={isBusy}
      disabled={disabled}
      error={!!error}
      onFileSelect={onFile}
    />
    {error && (
      <p role="alert" className="tw:mt-2 tw:mb-0 tw:text-sm tw:text-danger">
        {error}
      </p>
    )}
  </div>
);
