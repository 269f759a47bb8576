/*
 * Takes a CSV file into a workspace list and reports what became of its rows. The hook gives a
 * button and, while open, a dialog that goes from choosing a file, sometimes through a question
 * about whose status counts, to a summary. `read` parses the file with the list's values and the
 * event's dates as hints, then stops if no row was found, asks, or hands over to `run`. `run`
 * sends the rows through `importRows` and keeps the outcome, from which a retry takes the refused
 * rows. While `progress` is set, the dialog doesn't close.
 */
import { useContext, useState } from "react";
import { useTranslation } from "react-i18next";
import { useDatedEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { shiftClock } from "@/kernel/format/wall-clock";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { StatStrip } from "@/kit/display/StatStrip";
import { FileUploader } from "@/kit/files/FileUploader";
import { useAskOnReload } from "@/kit/form/useAskOnReload";
import { PhoneCountryContext } from "@/kit/phone/phone-country";
import { Callout } from "@/kit/status/Callout";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { groupBy } from "@/kit/values/group-by";
import { labelled } from "@/kit/values/labelled";
import type { Collection, WorkspaceRecord } from "../collection";
import { CSV_COLUMNS, keyColumnsOf, type CsvColumn } from "../csv-columns";
import type { CsvFile } from "./csv-lists";
import { importRows, otherStatuses, outcomeOfBoth, withoutStatus, type ImportOutcome } from "../list-import";
import { useCollection } from "../useCollection";

interface ImportOptions<Row> {
  /** Said before a file is chosen, where not all that it says can count. */
  note?: string;
  /** What a new record is, unless the file says otherwise. */
  usual?: Partial<Row>;
  /** Others decide on the status of whatever is in the list. */
  keepsStatus?: boolean;
}

/**
 * Takes a whole list from a spreadsheet, such as one that was downloaded here and edited. The list has its columns in
 * csv-columns.ts. The section shows the action among its own, and the dialog anywhere.
 */
export function useListImport<Row extends WorkspaceRecord>(of: Collection<Row>, more: ImportOptions<Row>) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "listImport" });
  const [isOpen, setIsOpen] = useState(false);
  // The dialog is mounted only while open, so each opening starts without the last file's problem,
  // question or outcome.
  return {
    action: { label: t("button"), startIcon: "upload" as const, onClick: () => setIsOpen(true) },
    dialog: isOpen && (
      <ListImportDialog of={of as unknown as Collection<AnyRecord>} {...more} onClose={() => setIsOpen(false)} />
    ),
  };
}

type AnyRecord = WorkspaceRecord & Record<string, unknown>;

/**
 * Parts of an outcome may be a number or a list; 4 and an array of four both give 4.
 */
const countOf = (some: number | readonly unknown[]) => (typeof some === "number" ? some : some.length);

interface ListImportDialogProps extends ImportOptions<object> {
  of: Collection<AnyRecord>;
  onClose: () => void;
}

function ListImportDialog({ of, note, usual, keepsStatus, onClose }: ListImportDialogProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "listImport" });
  const format = useFormat();
  const list = useCollection(of);
  const event = useDatedEvent();
  // What the reader assumes where a row is silent. Without a currency here it takes GBP; `read`
  // adds the expected days later.
  const place = { currency: event.currency?.currency, country: useContext(PhoneCountryContext), usual };
  // Columns are filed with underscores, "press_accreditations" for "press-accreditations", while
  // `CSV_READERS` goes by the path as it is. A collection needs an entry in both to be imported.
  const sheet = of.path.replaceAll("-", "_");
  const columns = CSV_COLUMNS[sheet]!;
  const keyColumns = keyColumnsOf(sheet);
  const headingsOf = (some: readonly CsvColumn[]) => format.and(some.map(({ heading }) => heading));
  const [problem, setProblem] = useState<string>();
  /** In per cent, while rows are on their way. */
  const [progress, setProgress] = useState<number>();
  // Compared with undefined because 0 is progress too: a test for truth would let the dialog close
  // at the start of a run.
  const isBusy = progress !== undefined;
  useAskOnReload(isBusy);
  const [outcome, setOutcome] = useState<ImportOutcome>();
  /** The file, while the user chooses whose status counts. */
  const [unsettled, setUnsettled] = useState<CsvFile>();

  /** With the outcome of the time before, where only what was refused then is tried again. */
  async function run(file: CsvFile, before?: ImportOutcome) {
    setUnsettled(undefined);
    setProgress(0);
    const next = await importRows({ ...list, event }, file, sheet, setProgress);
    // A retry's result covers just the rows sent again, so it is merged with the earlier one,
    // whose counts would otherwise be lost.
    setOutcome(before ? outcomeOfBoth(before, next) : next);
    setProgress(undefined);
  }

  async function read(file: File) {
    // Both modules load only once a file is chosen. `CsvFile` above is a type import and doesn't
    // pull the reader in.
    const [{ decodeText }, { CSV_READERS }] = await Promise.all([
      import("@/kernel/imports/recipient-file"),
      import("./csv-lists"),
    ]);
    // Values of all columns may go in, since the reader only looks up days among them. They settle
    // days that can be read two ways: if no cell has a part above 12, "03/04/2027" counts for day
    // first where the set has "2027-04-03" but not "2027-03-04", and the order with more hits wins
    // for the whole file.
    const listed = list.rows.flatMap((row) => columns.map(({ field }) => row[field]));
    // Three days either side of the start and of the end, so that a file for an empty list has
    // days to be measured against too.
    const aroundEvent = [event.startDate, event.endDate].flatMap((date = "") =>
      [-3, -2, -1, 0, 1, 2, 3].map((days) => shiftClock(date.slice(0, 10), { days })),
    );
    const expected = new Set([...listed, ...aroundEvent]);
    const rows = CSV_READERS[of.path]!(decodeText(await file.arrayBuffer()), format.locale, { ...place, expected });
    const isEmpty = !rows.rows.length;
    // A file with rows also clears the message that an earlier one left.
    setProblem(isEmpty ? t("nothing", { column: columns[0]!.heading }) : undefined);
    if (isEmpty) return;
    // Where others decide on the status, the file's is dropped unasked. Otherwise the question
    // comes up only if the file would give some listed record another status, and nothing is sent
    // before it is answered.
    if (keepsStatus) await run(withoutStatus(rows));
    else if (otherStatuses(list.rows, rows, sheet, event).length) setUnsettled(rows);
    else await run(rows);
  }

  // Lines left out without a row, such as those that name no record, can't be sent again. With
  // three left out and one of them unnamed, the warning counts 3 and the button offers 2.
  const refused = outcome?.leftOut.flatMap(({ row }) => row ?? []) ?? [];
  const close = () => isBusy || onClose();
  if (unsettled) {
    // Worked out again from the list as it is now, to name the records in question. Either answer
    // calls `run`, which clears `unsettled` and so brings back the main dialog.
    const others = otherStatuses(list.rows, unsettled, sheet, event).map((row) => of.nameOf(row));
    return (
      <BaseModal
        isOpen
        isQuestion
        title={t("statusTitle")}
        onClose={close}
        actions={
          <>
            <Button variant="tertiary" data-confirms onClick={() => void run(unsettled)}>
              {t("statusOfFile")}
            </Button>
            <Button data-confirms onClick={() => void run(withoutStatus(unsettled))}>
              {t("statusOfList")}
            </Button>
          </>
        }
      >
        {t("statusBody", { names: format.and(others) })}
      </BaseModal>
    );
  }
  // The outcome decides which side shows. It stays during a retry, so the button shows the wait
  // then, and the progress bar belongs to the first run alone.
  return (
    <BaseModal
      isOpen
      title={t(outcome ? "done" : "title")}
      onClose={close}
      additionalContent={
        isBusy && (
          <RouteLeavingGuard
            isInDialog
            routerWillLeave={() => false}
            header={t("leaveTitle")}
            content={t("leaveBody")}
          />
        )
      }
      actions={
        outcome && (
          <>
            {refused.length > 0 && (
              <Button
                variant="tertiary"
                isLoading={isBusy}
                onClick={() => void run({ rows: refused, unnamed: [], unknown: [] }, outcome)}
              >
                {t("tryAgain", { count: refused.length })}
              </Button>
            )}
            <Button onClick={close}>{t("close")}</Button>
          </>
        )
      }
    >
      {outcome ? (
        <div className="tw:flex tw:flex-col tw:gap-4">
          <StatStrip
            items={(["added", "changed", "unchanged", "kept"] as const)
              .filter((key) => key !== "kept" || outcome.kept.length)
              .map((key) => ({ key, label: t(key), value: format.number(countOf(outcome[key])) }))}
          />
          {outcome.isCopy && outcome.added.length > 0 && outcome.kept.length > 0 && (
            <Callout iconName="warning">
              {t("renamed", {
                added: format.and(outcome.added),
                kept: format.and(outcome.kept.map((row) => of.nameOf(row))),
              })}
            </Callout>
          )}
          {outcome.leftOut.length > 0 && (
            <Callout iconName="warning">
              <strong>{t("leftOut", { count: outcome.leftOut.length })}</strong>
              <ul>
                {outcome.leftOut.map(({ line, name, reason, refusal }) => (
                  <li key={line}>
                    {name
                      ? t("row", { line, name, reason: refusal ?? t(`reasons.${reason}`) })
                      : t("unnamedRow", { line, column: columns[0]!.heading })}
                  </li>
                ))}
              </ul>
            </Callout>
          )}
          {outcome.unknown.length > 0 && (
            <Callout iconName="warning">{labelled(t("notImported"), format.and(outcome.unknown))}</Callout>
          )}
          {outcome.unread.length > 0 && (
            <Callout iconName="warning">
              <ul>
                {groupBy(outcome.unread, ({ headings }) => format.and(headings)).map(([headings, rows]) => (
                  <li key={headings}>
                    {t("unread", {
                      count: rows.length,
                      lines: format.and(rows.map(({ line }) => String(line))),
                      columns: headings,
                    })}
                  </li>
                ))}
              </ul>
            </Callout>
          )}
        </div>
      ) : (
        <div className="tw:flex tw:flex-col tw:gap-4">
          <p>{t("columns", { columns: headingsOf(columns) })}</p>
          <p>{t("again", { columns: headingsOf(keyColumns) })}</p>
          {note && <p>{note}</p>}
          <FileUploader
            accept=".csv"
            filetype="archive"
            busy={isBusy}
            // Without the list, nobody can say who is in it already.
            disabled={!list.data}
            error={problem}
            onFileSelect={(file) => void read(file)}
          />
          {isBusy && <ProgressBar value={progress} animated ariaLabel={t("importing")} />}
        </div>
      )}
    </BaseModal>
  );
}
