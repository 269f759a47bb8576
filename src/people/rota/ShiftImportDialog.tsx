/*
 * Lets a user turn a spreadsheet into shifts in one modal that has two steps. While no import is
 * held, the file step is shown; it gets one from a chosen file or from an import begun earlier,
 * and hands it up. From then on the preview shows its columns and rows, and each change of a
 * column goes to the update action, whose answer replaces the import held. Confirming adds the
 * rows that have a shift, reports their first day and closes the modal. When an update or the
 * confirming fails, the import shown is replaced by a later one if the error carries it.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { dayAt, isEventUpcoming } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { readSheetRows } from "@/kernel/imports/sheet-rows";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { FileUploader } from "@/kit/files/FileUploader";
import { Part } from "@/kit/layout/Part";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { DataTable } from "@/kit/table/DataTable";
import { shiftImportPreviewWalkthrough, shiftImportWalkthrough } from "@/kit/walkthrough/definitions/people";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useSmallItemsLabels } from "../useSmallItemsLabels";
import { ImportRowPreview } from "./ImportRowPreview";
import {
  importsQuery,
  latestImport,
  SHEET_FIELDS,
  useShiftImportActions,
  type ShiftImport,
  type ShiftImportRow,
} from "./shift-imports";

interface ShiftImportDialogProps {
  eventId: string;
  /** Hears of the first day that has new shifts. */
  onAdded: (day: string) => void;
  /**
   * Called when the modal is closed and also after a successful add. Closing doesn't discard the
   * import; only the button for another file does.
   */
  onClose: () => void;
}

/** Takes shifts from a spreadsheet: the file, then its columns and rows, then the rota. */
export function ShiftImportDialog({ eventId, onAdded, onClose }: ShiftImportDialogProps) {
  const { t } = useSmallItemsLabels();
  // Decides the step: undefined shows the file step, an import shows its preview.
  const [current, setCurrent] = useState<ShiftImport>();
  const actions = useShiftImportActions(eventId);
  // The rows that can be added. It gives the count on the button and the days for onAdded, and is
  // empty as long as no import is held.
  const ready = current?.rows.filter(({ shift }) => shift) ?? [];

  // The setter takes a function, so an error without a later import leaves whatever is on screen
  // at that moment.
  const showLatest = (refusal: unknown) => setCurrent((shown) => latestImport(refusal) ?? shown);

  // If confirm rejects, neither callback runs: the modal stays open, and the caller's catch passes
  // the error to showLatest.
  async function add(found: ShiftImport) {
    await actions.confirm(found);
    // Cuts each start to its date and sorts as text, which is also the order of time because the
    // year comes first: 2027-06-12 and 2027-06-10 give 2027-06-10. The empty default is for the
    // type, as the button is disabled without ready rows.
    const [first = ""] = ready.flatMap(({ shift }) => shift?.startsAt.slice(0, 10) ?? []).toSorted();
    onAdded(first);
    onClose();
  }

  // A discard that fails keeps the preview, and its empty handler keeps the rejection from going
  // unhandled. Adding is locked while an update of the columns is pending, since the rows on
  // screen still belong to the columns before it.
  return (
    <BaseModal
      isOpen
      size={current ? "lg" : "md"}
      title={current ? current.fileName || t("import.title") : t("import.title")}
      onClose={onClose}
      actions={
        current && (
          <>
            <Button
              variant="tertiary"
              isLoading={actions.discard.isPending}
              onClick={() =>
                void actions.discard(current).then(
                  () => setCurrent(undefined),
                  () => {},
                )
              }
            >
              {t("import.otherFile")}
            </Button>
            <Button
              data-walkthrough={shiftImportPreviewWalkthrough.anchors.add}
              disabled={!ready.length || actions.update.isPending}
              data-confirms
              isLoading={actions.confirm.isPending}
              onClick={() => void add(current).catch(showLatest)}
            >
              {t("import.add", { count: ready.length })}
            </Button>
          </>
        )
      }
    >
      {current ? (
        <ImportPreview
          found={current}
          isBusy={actions.update.isPending}
          onColumns={(fields) => void actions.update({ current, fields }).then(setCurrent, showLatest)}
        />
      ) : (
        <FileStep eventId={eventId} actions={actions} onRead={setCurrent} />
      )}
    </BaseModal>
  );
}

interface FileStepProps {
  eventId: string;
  /**
   * The dialog's own actions are handed down, so the step doesn't call the hook a second time.
   */
  actions: ReturnType<typeof useShiftImportActions>;
  onRead: (found: ShiftImport) => void;
}

function FileStep({ eventId, actions: { preview, resume }, onRead }: FileStepProps) {
  const { t, instantLabel } = useSmallItemsLabels();
  // Empty while the query loads or if it fails; the list is then left out, and a file can be
  // chosen all the same.
  const begun = useQuery(importsQuery(eventId)).data ?? [];
  const [problem, setProblem] = useState<string>();
  useWalkthrough(shiftImportWalkthrough);

  async function read(file: File) {
    // A file that can't be read counts as one without rows, so both end in the same message.
    const rows = await readSheetRows(file).catch(() => []);
    // One row could only be the headings, so at least two are needed. A file that has them also
    // clears the message left by an earlier one.
    setProblem(rows.length < 2 ? t("import.nothing") : undefined);
    // If the preview is refused, the file step stays as it is, and another file can be chosen.
    if (rows.length > 1) await preview({ fileName: file.name, rows }).then(onRead, () => {});
  }

  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <p className="tw:text-ink-soft">{t("import.intro")}</p>
      <div data-walkthrough={shiftImportWalkthrough.anchors.file}>
        <FileUploader
          accept=".csv,.xlsx"
          filetype="archive"
          busy={preview.isPending}
          error={problem}
          onFileSelect={(file) => void read(file)}
        />
      </div>
      {begun.length > 0 && (
        <Part title={t("import.begun")}>
          {begun.map((found) => (
            <div key={found.id} className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
              <span className="tw:min-w-0 tw:grow tw:wrap-anywhere">
                {found.fileName} <span className="tw:text-ink-soft">{instantLabel(found.createdAt)}</span>
              </span>
              <Button
                size="sm"
                variant="tertiary"
                isLoading={resume.isPending}
                onClick={() => void resume(found).then(onRead, () => {})}
              >
                {t("import.resume")}
              </Button>
            </div>
          ))}
        </Part>
      )}
    </div>
  );
}

interface ImportPreviewProps {
  found: ShiftImport;
  /**
   * Locks the selects while an update is pending, so that no second choice is built on columns
   * that are about to be replaced.
   */
  isBusy: boolean;
  /** Gets the field of each column; null for one that is left out. */
  onColumns: (fields: (string | null)[]) => void;
}

/**
 * Keeps no state of its own: a choice sends the fields of all columns at once. With fields A, B
 * and none, choosing A for the third column sends none, B, A. Clearing a column changes no other.
 */
function ImportPreview({ found, isBusy, onColumns }: ImportPreviewProps) {
  const { t, countLabel } = useSmallItemsLabels();
  const event = useOpenEvent();
  useWalkthrough(shiftImportPreviewWalkthrough);
  const { columns, rows } = found;
  const bad = rows.filter(({ shift }) => !shift);
  // A row that is on the rota already needs no correction, so one such problem takes it out of
  // this count. A row without a shift that lists no problems stays in.
  const toCorrect = bad.filter(({ problems }) => problems.every(({ code }) => code !== "on_rota"));
  // True if at least one row was taken out above: five bad rows with four to correct mean that one
  // is on the rota.
  const wasReadBefore = toCorrect.length < bad.length;
  // As in the rota of last year. Once the event is over, all its days have passed.
  const today = dayAt(event.timezone);
  // Compares text: a shift of today has today's date at its start and a time after it, which makes
  // it the greater of the two, so it isn't past.
  const isPast = ({ shift }: ShiftImportRow) => !!shift && shift.startsAt < today && isEventUpcoming(event);
  const past = rows.filter(isPast).length;
  const options = SHEET_FIELDS.map((value) => ({ value: value as string, label: t(`import.fields.${value}`) }));
  // A field is in one column only.
  const choose = (at: number, field: string | null) =>
    onColumns(columns.map((column, each) => (each === at ? field : column.field === field ? null : column.field)));

  // The hint about corrected rows needs both a row that is on the rota and one that can be added.
  // In the table, the bad rows and the good ones each keep the order of the file. A column's key
  // has its position in it, as headings can be empty or repeated.
  return (
    <div className="tw:flex tw:flex-col tw:gap-5">
      <Part title={t("import.columns")} data-walkthrough={shiftImportPreviewWalkthrough.anchors.columns}>
        <div className="tw:grid tw:gap-3 tw:sm:grid-cols-2">
          {columns.map(({ heading, field, example }, at) => (
            <label key={`${at} ${heading}`} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-1">
              <span className="tw:truncate">
                <span className="tw:font-medium">{heading || t("import.noHeading")}</span>{" "}
                <span className="tw:text-sm tw:text-ink-soft">{example}</span>
              </span>
              <Select
                ariaLabel={heading || t("import.noHeading")}
                placeholder={t("import.leftOut")}
                isClearable
                disabled={isBusy}
                options={options}
                value={options.find(({ value }) => value === field) ?? null}
                onChange={(option) => choose(at, option?.value ?? null)}
              />
            </label>
          ))}
        </div>
      </Part>
      <section data-walkthrough={shiftImportPreviewWalkthrough.anchors.rows} className="tw:flex tw:flex-col tw:gap-3">
        {toCorrect.length > 0 && <Callout iconName="warning">{t("import.bad", { count: toCorrect.length })}</Callout>}
        {wasReadBefore && bad.length < rows.length && <Callout iconName="warning">{t("import.corrected")}</Callout>}
        {past > 0 && <Callout iconName="warning">{t("import.past", { count: past })}</Callout>}
        <DataTable
          aria-label={t("import.rows")}
          // What needs a look comes first.
          data={[...bad, ...rows.filter(({ shift }) => shift)]}
          getRowId={({ line }) => line}
          columns={[
            {
              key: "line",
              title: t("import.line"),
              width: "72px",
              render: ({ line }) => countLabel(line),
              renderMobile: ({ line }) => `${t("import.line")} ${countLabel(line)}`,
            },
            {
              key: "shift",
              title: t("import.shift"),
              isMobileSummary: true,
              width: "minmax(240px, 1fr)",
              className: "tw:whitespace-normal tw:wrap-anywhere",
              render: (row) => (
                <div>
                  <ImportRowPreview row={row} isPast={isPast(row)} />
                </div>
              ),
            },
          ]}
        />
      </section>
    </div>
  );
}
