/*
 * Holds the two dialogs by which a found thing leaves the store: handed back to somebody, or
 * recorded as gone. Both first look for lost reports that are matched to the things at hand and
 * show them as a warning above the fields. The ids of those reports also go to the form as
 * `restsOn`, so that a match made while the dialog is open stops the submit instead of passing
 * unnoticed.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { useCollection } from "@/workspace/useCollection";
import { useLostPropertyLabels } from "./useLostPropertyLabels";
import { lostReports, type Disposal, type FoundItem, type HandBack, type LostReport } from "./lost-property";

/** The reports of owners who have been found, and may come for these things. */
function useMatchedReports(items: FoundItem[]) {
  // `rows` can be filtered right away, while `data` tells whether the reports have loaded at all.
  const { rows, data } = useCollection(lostReports);
  // A report without a match has no found thing to compare and drops out. A closed one is left out
  // even if it still names its thing, as its owner is no longer waiting.
  const matched = rows.filter(
    ({ status, foundItemId }) => status !== "closed" && items.some(({ id }) => id === foundItemId),
  );
  // Undefined until the reports have loaded, so that "not known yet" isn't taken for "no owner",
  // which is `[]`. If a colleague then matches report 1, the list goes from `[]` to one id, and
  // the form can tell that its ground has shifted.
  return { matched, restsOn: data && matched.map(({ id }) => id) };
}

/**
 * Draws nothing when there are no reports. Otherwise each gets a line of reference, description
 * and contact name, and a missing part is dropped together with its separator.
 */
function MatchedReports({ reports }: { reports: LostReport[] }) {
  const { t } = useLostPropertyLabels();
  return (
    reports.length > 0 && (
      <Callout iconName="warning">
        {reports.map(({ id, reference, description, contactName }) => (
          <p key={id}>{[t("matches.reported", { reference }), description, contactName].filter(Boolean).join(" · ")}</p>
        ))}
      </Callout>
    )
  );
}

interface ReturnFoundDialogProps {
  item: FoundItem;
  /**
   * Its promise goes straight to the form as `onSubmit`, so a rejection has to come through for
   * the form to know of a failure.
   */
  onReturn: (input: HandBack) => Promise<unknown>;
  onClose: () => void;
}

/** Gives a found thing back, and notes who has it and how that was checked. */
export function ReturnFoundDialog({ item, onReturn, onClose }: ReturnFoundDialogProps) {
  const { t } = useLostPropertyLabels();
  // The hook takes a list, because the other dialog may deal with several things at once.
  const { matched, restsOn } = useMatchedReports([item]);
  return (
    <FormDialog<HandBack>
      size="sm"
      title={t("lostProperty.return.title", { reference: item.reference })}
      submitLabel={t("lostProperty.return.confirm")}
      initialValues={{ claimantName: "", idCheckNote: "", claimantContact: "" }}
      restsOn={restsOn}
      onSubmit={onReturn}
      onClose={onClose}
    >
      <MatchedReports reports={matched} />
      <TextField
        id="claimant-name"
        name="claimantName"
        label={t("lostProperty.return.who")}
        required={t("errors.codes.claimant_required")}
        isFirst
      />
      <TextField
        id="claimant-id"
        name="idCheckNote"
        label={t("lostProperty.return.idCheck")}
        placeholder={t("lostProperty.return.idCheckPlaceholder")}
      />
      <TextField id="claimant-contact" name="claimantContact" label={t("lostProperty.return.contact")} />
    </FormDialog>
  );
}

interface DisposeFoundDialogProps {
  items: FoundItem[];
  onDispose: (input: Disposal) => Promise<unknown>;
  onClose: () => void;
}

/**
 * Records one or more things as gone, with one method and one note for all of them. The caller
 * decides which things these are; the dialog passes on just the words.
 */
export function DisposeFoundDialog({ items, onDispose, onClose }: DisposeFoundDialogProps) {
  const { t } = useLostPropertyLabels();
  // Follows the list it is given, so the title changes if a thing drops out of the selection while
  // the dialog is open.
  const count = items.length;
  // One matched report among many things is enough to show the warning.
  const { matched, restsOn } = useMatchedReports(items);
  return (
    <FormDialog<Disposal>
      size="sm"
      title={t("lostProperty.dispose.title", { count })}
      submitLabel={t("lostProperty.dispose.confirm")}
      // The title doesn't say what kept words were meant for.
      draftName={false}
      initialValues={{ method: "", note: "" }}
      restsOn={restsOn}
      onSubmit={onDispose}
      onClose={onClose}
    >
      <MatchedReports reports={matched} />
      <TextField
        id="dispose-method"
        name="method"
        label={t("lostProperty.dispose.method")}
        placeholder={t("lostProperty.dispose.methodPlaceholder")}
        required={t("errors.codes.disposal_method_required")}
        isFirst
      />
      <TextAreaField id="dispose-note" name="note" label={t("lostProperty.dispose.note")} rows={2} />
      <p className="tw:text-sm tw:text-ink-soft">{t("lostProperty.dispose.recorded")}</p>
    </FormDialog>
  );
}
