/*
 * Collects several new bookings in one form and imports them in a single call. The drafts live in
 * the form values, and the table and the one-by-one view are two ways to edit that same list, so
 * switching between them loses nothing. On submit, empty drafts are skipped and the others are
 * converted and imported. Drafts that the import refuses stay in the dialog for another try, while
 * the accepted ones leave it.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { isMobileLayout } from "@/kernel/frame/mobile-layout";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { Icon } from "@/kit/icons/Icon";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { useWorkspace } from "@/workspace/useWorkspace";
import { importManualArtists } from "./artist-import";
import { entryOf, isEmptyDraft, newDraft, problemsOf, type ArtistEntryDraft } from "./artist-drafts";
import { ArtistDraftListRow } from "./ArtistDraftListRow";
import { ArtistDraftTable } from "./ArtistDraftTable";
import { DRAFT_FIELDS, DraftField } from "./DraftField";
import { usualKind } from "./participant-kinds";

/**
 * Blank rows to begin with. Those left empty are skipped at saving, so nobody has to remove them.
 */
const FIRST_ROWS = 3;

/** Types in several bookings at once, as a table or one by one. */
export function BulkEntryDialog({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.several" });
  const { locale, inSentence } = useFormat();
  const { eventId, participant, verticals } = useWorkspace();
  const currency = useOpenEvent().currency?.currency ?? "GBP";
  // Built once through the state initializer. The drafts carry ids that serve as keys and for
  // removal, and building them on each render would hand the form new ones every time.
  const [initialValues] = useState(() => ({
    drafts: Array.from({ length: FIRST_ROWS }, () => newDraft(currency)),
  }));
  // The layout only picks the starting view. After that the choice belongs to the user, and
  // resizing the window doesn't change it.
  const [view, setView] = useState<"table" | "list">(isMobileLayout() ? "list" : "table");
  const [selected, setSelected] = useState(0);
  const noun = inSentence(participant.singular);

  // Turns the problem keys of a draft into translated messages under the same field names, which
  // is the shape that validation returns for each row.
  const messagesFor = (draft: ArtistEntryDraft) =>
    Object.fromEntries(Object.entries(problemsOf(draft, locale)).map(([field, key]) => [field, t(`problems.${key}`)]));

  // If all drafts are empty, validation asks for a name in the first row alone, so the dialog
  // can't be submitted with nothing in it and the other blank rows stay free of messages.
  return (
    <FormDialog
      size="xl"
      title={t("title")}
      submitLabel={t("save")}
      initialValues={initialValues}
      validate={({ drafts }) => ({
        drafts: drafts.map((draft, index) =>
          drafts.every(isEmptyDraft) ? { name: index === 0 && t("problems.name") } : messagesFor(draft),
        ),
      })}
      onSubmit={async ({ drafts }, { form, keepEditing }) => {
        const given = drafts.filter((draft) => !isEmptyDraft(draft));
        // Entries and given drafts must keep the same order and length, because a refused entry is
        // traced back to its draft by position further down.
        const entries = given.map((draft) => ({ ...entryOf(draft, locale), participantKind: usualKind(verticals) }));
        // The refused entries are looked up with includes(), which compares objects by identity.
        // The import therefore has to return the very objects it was given, not copies.
        const refused = await importManualArtists(eventId, entries);
        // With five drafts given and two refused, three were added. The notice is left out when
        // none were.
        const added = given.length - refused.length;
        if (added) notifySuccess(t("added", { count: added }));
        if (!refused.length) return;
        // Those that are in the list now must not be added again.
        keepEditing();
        // The list is about to get shorter, and the old position could lie beyond its end.
        setSelected(0);
        form.set(
          "drafts",
          given.filter((_, index) => refused.includes(entries[index]!)),
        );
      }}
      onClose={onClose}
    >
      {({ values: { drafts }, set, hasErrors }) => {
        // Goes by id, since positions shift when a row above is removed.
        const removeRow = (id: string) =>
          set(
            "drafts",
            drafts.filter((draft) => draft.id !== id),
          );
        const addRow = () => {
          set("drafts", [...drafts, newDraft(currency)]);
          // The array here is still the one from before the addition, so its length is the
          // position of the new row: with three rows, the new one is at 3.
          setSelected(drafts.length);
        };
        return (
          <>
            <SegmentedSwitch
              isAutoWidth
              ariaLabel={t("view")}
              value={view}
              onChange={setView}
              options={(["table", "list"] as const).map((value) => ({ value, label: t(`views.${value}`) }))}
            />
            {view === "table" ? (
              <ArtistDraftTable drafts={drafts} removeRow={removeRow} />
            ) : (
              <div className="tw:grid tw:gap-6 tw:md:grid-cols-[260px_1fr]">
                <ol className="tw:flex tw:flex-col tw:gap-1">
                  {drafts.map((draft, index) => (
                    <ArtistDraftListRow
                      key={draft.id}
                      draft={draft}
                      index={index}
                      selectedIndex={selected}
                      count={drafts.length}
                      noun={noun}
                      isWrong={hasErrors && Object.keys(problemsOf(draft, locale)).length > 0}
                      onSelect={setSelected}
                      onRemove={removeRow}
                    />
                  ))}
                </ol>
                <div key={drafts[selected]?.id}>
                  <FieldRow>
                    {DRAFT_FIELDS.map(({ field }) => (
                      <DraftField key={field} field={field} index={selected} isLabelled />
                    ))}
                  </FieldRow>
                </div>
              </div>
            )}
            <Button variant="tertiary" fitContent startIcon={<Icon name="plus" />} onClick={addRow}>
              {t("addRow")}
            </Button>
          </>
        );
      }}
    </FormDialog>
  );
}
