import { useContext, useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { shiftClock } from "@/kernel/format/wall-clock";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { StatStrip } from "@/kit/display/StatStrip";
import { FileUploader } from "@/kit/files/FileUploader";
import { PhoneCountryContext } from "@/kit/phone/phone-country";
import { Callout } from "@/kit/status/Callout";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { labelled } from "@/kit/values/labelled";
import type { Collection, WorkspaceRecord } from "../collection";
import { CSV_COLUMNS, keyColumnsOf, type CsvColumn } from "../csv-columns";
import type { CsvFile } from "./csv-lists";
import { importRows, otherStatuses, outcomeOfBoth, withoutStatus, type ImportOutcome } from "../list-import";
import { useCollection } from "../useCollection";

/**
 * Takes a whole list from a spreadsheet, such as one that was downloaded here and edited. The list has its columns in
 * csv-columns.ts. The section shows the action among its own, and the dialog anywhere.
 */
export function useListImport<Row extends WorkspaceRecord>(of: Collection<Row>, note?: string, usual?: Partial<Row>) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "listImport" });
  const [isOpen, setIsOpen] = useState(false);
  return {
    action: { label: t("button"), startIcon: "upload" as const, onClick: () => setIsOpen(true) },
    dialog: isOpen && (
      <ListImportDialog
        of={of as unknown as Collection<AnyRecord>}
        {...{ note, usual }}
        onClose={() => setIsOpen(false)}
      />
    ),
  };
}

type AnyRecord = WorkspaceRecord & Record<string, unknown>;

interface ListImportDialogProps {
  of: Collection<AnyRecord>;
  note?: string;
  usual?: object;
  onClose: () => void;
}

function ListImportDialog({ of, note, usual, onClose }: ListImportDialogProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "listImport" });
  const format = useFormat();
  const list = useCollection(of);
  const event = useOpenEvent();
  const place = { currency: event.currency?.currency, country: useContext(PhoneCountryContext), usual };
  const sheet = of.path.replaceAll("-", "_");
  const columns = CSV_COLUMNS[sheet]!;
  const keyColumns = keyColumnsOf(sheet);
  const headingsOf = (some: readonly CsvColumn[]) => format.and(some.map(({ heading }) => heading));
  const { confirm, dialog } = useConfirm();
  const [problem, setProblem] = useState<string>();
  /** In per cent, while rows are on their way. */
  const [progress, setProgress] = useState<number>();
  const isBusy = progress !== undefined;
  const [outcome, setOutcome] = useState<ImportOutcome>();

  /** With the outcome of the time before, where only what was refused then is tried again. */
  async function run(file: CsvFile, before?: ImportOutcome) {
    setProgress(0);
    const next = await importRows(list, file, sheet, setProgress);
    setOutcome(before ? outcomeOfBoth(before, next) : next);
    setProgress(undefined);
  }

  async function takesStatus(file: CsvFile): Promise<boolean> {
    const others = otherStatuses(list.rows, file, sheet);
    return (
      !others.length ||
      confirm({
        title: t("statusTitle"),
        message: t("statusBody", { names: format.and(others.map((row) => of.nameOf(row))) }),
        confirmLabel: t("statusOfFile"),
        cancelLabel: t("statusOfList"),
      })
    );
  }

  async function read(file: File) {
    const [{ decodeText }, { CSV_READERS }] = await Promise.all([
      import("@/kernel/imports/recipient-file"),
      import("./csv-lists"),
    ]);
    const listed = list.rows.flatMap((row) => columns.map(({ field }) => row[field]));
    const aroundEvent = [event.startDate, event.endDate].flatMap((date = "") =>
      [-3, -2, -1, 0, 1, 2, 3].map((days) => shiftClock(date.slice(0, 10), { days })),
    );
    const expected = new Set([...listed, ...aroundEvent]);
    const rows = CSV_READERS[of.path]!(decodeText(await file.arrayBuffer()), format.locale, { ...place, expected });
    const isEmpty = !rows.rows.length;
    setProblem(isEmpty ? t("nothing", { column: columns[0]!.heading }) : undefined);
    if (!isEmpty) await run((await takesStatus(rows)) ? rows : withoutStatus(rows));
  }

  const refused = outcome?.leftOut.flatMap(({ row }) => row ?? []) ?? [];
  const close = () => isBusy || onClose();
  return (
    <BaseModal
      isOpen
      title={t(outcome ? "done" : "title")}
      onClose={close}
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
              .filter((key) => key !== "kept" || outcome.kept)
              .map((key) => ({ key, label: t(key), value: format.number(outcome[key]) }))}
          />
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
                {outcome.unread.map(({ line, heading }) => (
                  <li key={`${line} ${heading}`}>{t("unnamedRow", { line, column: heading })}</li>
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
          {dialog}
        </div>
      )}
    </BaseModal>
  );
}
