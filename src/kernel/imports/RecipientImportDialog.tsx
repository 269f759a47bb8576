/*
 * Takes the user through the steps kept in `step`: "choose", "read", "results" and, if rows
 * failed, "fix". A chosen file goes through `read` to `importGoodRows`, which hands the valid
 * recipients to the parent and returns the other rows. Those are kept in `failed`, edited in the
 * fix step and put through `importGoodRows` again until none is left. The list itself belongs to
 * the parent; here there is only a snapshot of it from the first render.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { StatStrip } from "@/kit/display/StatStrip";
import { FileUploader } from "@/kit/files/FileUploader";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { downloadCsv } from "../downloads/csv";
import { useFormat } from "../format/useFormat";
import { FixRowsDialog } from "./FixRowsDialog";
import { judgeRow, readRecipientFile, type FileRow, type RecipientLayout } from "./recipient-file";

interface RecipientImportDialogProps<Recipient> {
  layout: RecipientLayout<Recipient>;
  /** Those on the list already. */
  recipients: Recipient[];
  /** Gets the list with the good rows at once, and later with those that were mended. */
  onImport: (recipients: Recipient[]) => void;
  onClose: () => void;
  /**
   * Heads the dialog only while a file is chosen and read; the results have a heading of their
   * own.
   */
  title?: string;
}

/** From a CSV file to recipients: choose the file, read how it went, mend the rows that failed. */
export function RecipientImportDialog<Recipient>(props: RecipientImportDialogProps<Recipient>) {
  const { layout, recipients, onImport, onClose, title } = props;
  const { columns, template, words } = layout;
  const { t } = useTranslation("common", { keyPrefix: "csvImport" });
  const format = useFormat();
  // Never updated, so recipients added by this dialog don't count as earlier ones, and a later
  // round of mended rows can't push them out.
  const [fromBefore] = useState(recipients);
  // A key among the `csvImport` texts, translated when it is shown.
  const [refusal, setRefusal] = useState<string>();
  const [step, setStep] = useState<"choose" | "read" | "results" | "fix">("choose");
  const [imported, setImported] = useState(0);
  const [failed, setFailed] = useState<FileRow[]>([]);

  function importGoodRows(rows: FileRow[]): FileRow[] {
    const judged = rows.map((row) => ({ row, ...judgeRow(layout, row) }));
    const good = judged.filter(({ isValid }) => isValid).map(({ recipient }) => recipient);
    const keyOf = (recipient: Recipient) => layout.keyOf(recipient).join("\n").toLowerCase();
    // Without `typeOf` the last part is empty for everybody, and the person alone decides.
    const keyWithType = (recipient: Recipient) => `${keyOf(recipient)}\n${layout.typeOf?.(recipient) ?? ""}`;
    // Built from the valid rows only: somebody whose row failed keeps the earlier entry until that
    // row is mended.
    const [people, read] = [new Set(good.map(keyOf)), new Set(good.map(keyWithType))];
    // With everybody from before it is the same list, in which somebody may get another type by now.
    const isSameList = fromBefore.every((each) => people.has(keyOf(each)));
    // `includes` compares objects by identity, so the parent has to pass on the same objects it
    // gave at first. Rebuilt ones would no longer be found and would stay beside their
    // replacements.
    const isRead = (each: Recipient) => fromBefore.includes(each) && (isSameList || read.has(keyWithType(each)));
    const kept = recipients.filter((each) => !isRead(each));
    // Without a valid row the parent hears nothing and its list stays as it is.
    if (good.length) onImport([...kept, ...good]);
    setImported(good.length);
    // The raw rows go back rather than the recipients, since mending works on cells.
    return judged.filter(({ isValid }) => !isValid).map(({ row }) => row);
  }

  async function read(file: File): Promise<void> {
    // Returns before the step changes, so the user can choose another file straight away.
    if (!file.name.endsWith(".csv")) return setRefusal(/\.xlsx?$/.test(file.name) ? "notExcel" : "csvOnly");
    setRefusal(undefined);
    setStep("read");
    // A failure becomes `undefined`, while a file without rows gives an empty array. That is
    // truthy, so it leads to the results with zeros and not to "unreadable".
    const rows = await readRecipientFile(file, columns).catch(() => undefined);
    if (rows) setFailed(importGoodRows(rows));
    else setRefusal("unreadable");
    setStep(rows ? "results" : "choose");
  }

  if (step === "fix") {
    const importFixed = () => {
      const left = importGoodRows(failed);
      setFailed(left);
      // Asks `left`, because `failed` still has this render's rows after `setFailed`.
      if (!left.length) onClose();
    };
    return (
      <FixRowsDialog layout={layout} rows={failed} onChange={setFailed} onImport={importFixed} onClose={onClose} />
    );
  }

  if (step === "results") {
    const counts = { processed: imported + failed.length, imported, failed: failed.length };
    // With 1 good row of 3 the counts are 3, 1 and 2, which gives "someImported". `imported` is
    // asked first so that an empty file, where nothing failed either, isn't reported as
    // "allImported".
    const outcome = !imported ? "noneImported" : failed.length ? "someImported" : "allImported";
    const next = failed.length ? () => setStep("fix") : onClose;
    return (
      <BaseModal isOpen title={t("results")} onClose={onClose} actions={<Button onClick={next}>{t("ok")}</Button>}>
        <div className="tw:flex tw:flex-col tw:gap-4">
          <StatStrip
            items={Object.entries(counts).map(([key, count]) => ({ key, label: t(key), value: format.number(count) }))}
          />
          <Callout iconName={outcome === "allImported" ? "tick-circle" : "warning"}>
            {(outcome === "someImported" && layout.partly?.(counts)) || t(outcome, { ...counts, count: imported })}
          </Callout>
        </div>
      </BaseModal>
    );
  }

  // Serves both "choose" and "read". While a file is being read, closing does nothing, so its rows
  // can't arrive after the dialog was dismissed.
  return (
    <BaseModal isOpen title={title ?? t("title")} onClose={() => step === "read" || onClose()}>
      <div className="tw:flex tw:flex-col tw:gap-3">
        <p>{t("instructions")}</p>
        <ol className="tw:list-decimal tw:pl-6 tw:text-ink-soft">
          {columns.map(({ name, label }) => (
            <li key={name}>{label}</li>
          ))}
        </ol>
        <FileUploader
          filetype="archive"
          title={words?.drop}
          subLabel={words?.browse ?? t("supportedFormat")}
          busy={step === "read"}
          error={refusal && t(refusal)}
          onFileSelect={(file) => void read(file)}
        />
        {template && (
          <Button
            variant="tertiary"
            fitContent
            startIcon={<Icon name="download" />}
            onClick={() =>
              downloadCsv([columns.map(({ label }) => label), ...template.rows], template.fileName, {
                isLocalised: true,
              })
            }
          >
            {words?.template ?? t("template")}
          </Button>
        )}
      </div>
    </BaseModal>
  );
}
