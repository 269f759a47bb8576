/*
 * Reads payments from a CSV file and adds them to a batch once the user has settled the open ones.
 * The mutation holds the server's rows, and the choices are kept by line; the lists, counts and
 * limit are worked out from these at each render, so they can't drift apart. Rows that the batch
 * holds already are left out, and a row that corrects a held payment replaces it. The batch
 * changes just on add, which hands over the whole new list and closes the dialog.
 */
import { useMutation } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { FileUploader } from "@/kit/files/FileUploader";
import { showToast } from "@/kit/popups/toast";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { NotedCell } from "@/kit/table/NotedCell";
import { camelCase } from "@/kit/values/camel-case";
import { formatBankingMoney, readMoney } from "../../money/amounts";
import { recipientLabel } from "../payment-rules";
import { MAX_PAYMENTS, moneyOf, type BatchRow } from "./batch-draft";
import { addableRows, downloadTemplate, fileErrorOf, fileProblem, heldBy, importSpreadsheet } from "./batch-import";
import { matchOf, stateOf, type PayoutImportRow } from "./batch-import";

const TONES = { error: "danger", choose: "pending", ready: "success", listed: "silver" } as const;
/** What needs the user comes first. */
const STATES = ["choose", "error", "ready"] as const;

interface Props {
  brandId: string;
  /** The payments that are in the batch. */
  batch: readonly BatchRow[];
  /** Gets them with those of the file. */
  onAdd: (batch: BatchRow[]) => void;
  onClose: () => void;
}

export function ImportDialog({ brandId, batch, onAdd, onClose }: Props) {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "import" });
  // By line in the file. A line means another payment in the next file, so `take` empties this.
  const [choices, setChoices] = useState<Record<number, string>>({});
  const [refusal, setRefusal] = useState<string>();
  const reading = useMutation({ mutationFn: (file: File) => importSpreadsheet(brandId, file), gcTime: 0 });

  // Without a file this starts again: the answer, choices and refusal go, and the uploader is
  // back. The reset has to come before mutate, or it would drop the new reading.
  function take(file?: File) {
    reading.reset();
    setChoices({});
    const problem = file && fileProblem(file);
    setRefusal(problem);
    if (file && !problem) reading.mutate(file);
  }

  const rows = reading.data ?? [];
  const error =
    refusal ?? (reading.isError ? fileErrorOf(reading.error) : reading.isSuccess && !rows.length && "empty");
  // Worked out again after each choice, since a row that waits for its recipient can't be compared
  // with the batch until one is chosen.
  const { listed, corrected } = heldBy(batch, rows, choices);
  // A corrected payment leaves the batch while its new version stays in `left`, so it isn't there
  // twice. Say the batch has £100 for "Inv 1" and £200 for "Inv 2", and the file £100 and £250 for
  // the same recipients and references: the first is listed, `kept` is the £100, and £250 is
  // added. Comparing by identity works because heldBy hands back the batch's own rows.
  const kept = batch.filter((row) => ![...corrected.values()].includes(row));
  const left = rows.filter(({ line }) => !listed.has(line));
  // Grouped by the server's state and not by the choice, so a row doesn't jump to another place
  // when its recipient is chosen.
  const groups = STATES.map((state) => ({ state, members: rows.filter((row) => stateOf(row) === state) }));
  const addable = addableRows(left, choices);
  // With 98 kept and 5 addable there is room for 2, so the first two are added and the warning
  // shows. A batch above the limit makes this negative, which the next line turns into 0.
  const room = MAX_PAYMENTS - kept.length;
  const count = Math.max(0, Math.min(addable.length, room));

  function add() {
    onAdd([...kept, ...addable.slice(0, count)]);
    showToast(t("toast.added", { count }));
    onClose();
  }

  // Once there are rows, Escape no longer closes the dialog, and a click outside doesn't at any
  // time, so choices aren't lost by a slip.
  return (
    <BaseModal
      isOpen
      size="lg"
      title={t("title")}
      shouldCloseOnOverlayClick={false}
      shouldCloseOnEsc={!rows.length}
      onClose={onClose}
      actions={
        rows.length ? (
          <>
            <Button variant="tertiary" onClick={() => take()}>
              {t("startAgain")}
            </Button>
            <Button disabled={!count} onClick={add}>
              {t("add", { count })}
            </Button>
          </>
        ) : (
          <Button variant="tertiary" onClick={onClose}>
            {t("close")}
          </Button>
        )
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        {rows.length ? (
          <>
            <Callout role="alert" iconName="info">
              {groups.toReversed().map(({ state, members }) => {
                // Listed rows are left out, as they have their own line below. The summary runs in
                // the reverse order of the rows; toReversed makes a copy, so `groups` keeps its
                // order for the list.
                const count = members.filter((row) => left.includes(row)).length;
                return count > 0 && <p key={state}>{t(`summary.${state}`, { count })}</p>;
              })}
              {listed.size > 0 && <p>{t("summary.listed", { count: listed.size })}</p>}
            </Callout>
            {addable.length > room && (
              <Callout iconName="warning">{t("overLimit", { max: MAX_PAYMENTS, count })}</Callout>
            )}
            <ul aria-label={t("rowsTitle")} className="tw:divide-y tw:divide-line">
              {groups
                .flatMap(({ members }) => members)
                .map((row) => (
                  <ImportRowItem
                    key={row.line}
                    row={row}
                    isListed={listed.has(row.line)}
                    corrects={corrected.get(row.line)}
                    choice={choices[row.line]}
                    onChoose={(choice) => setChoices({ ...choices, [row.line]: choice })}
                  />
                ))}
            </ul>
          </>
        ) : (
          <>
            <p>{t("intro")}</p>
            <FileUploader
              title={reading.isPending ? t("reading", { name: reading.variables.name }) : t("dropTitle")}
              label={t("dropLabel", { max: MAX_PAYMENTS })}
              busy={reading.isPending}
              error={error && t(`fileError.${error}`, { max: MAX_PAYMENTS })}
              onFileSelect={take}
            />
            <p className="tw:text-sm tw:text-ink-soft">{t("columnsHint")}</p>
            <Button variant="tertiary" fitContent onClick={downloadTemplate}>
              {t("downloadTemplate")}
            </Button>
          </>
        )}
      </div>
    </BaseModal>
  );
}

function ImportRowItem({
  row,
  isListed,
  corrects,
  choice,
  onChoose,
}: {
  row: PayoutImportRow;
  isListed: boolean;
  /** The payment whose place it takes. */
  corrects?: BatchRow;
  choice?: string;
  onChoose: (id: string) => void;
}) {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "import" });
  const { line, input, item } = row;
  const state = stateOf(row);
  const options = row.matches.map(({ beneficiaryId, name, bankHint }) => ({
    value: beneficiaryId,
    label: [recipientLabel(name), bankHint].filter(Boolean).join(" · "),
  }));
  const question = t("chooseLabel", { name: input.recipient });
  const keyOf = (code: string) => camelCase(code.toLowerCase());
  // Listed wins over the rest, and a choice turns the badge to ready. `state` itself stays
  // "choose", so the select remains and the choice can be changed.
  const shown = (isListed && "listed") || (state === "choose" && choice ? "ready" : state);
  // The matched name is shown just for a ready row; the others show what the file says. The amount
  // comes from `item` where there is one, and otherwise from the file's own text, trimmed in case
  // one half is blank.
  return (
    <li className="tw:flex tw:flex-col tw:gap-2 tw:py-3">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-1">
        <div className="tw:grow">
          <NotedCell
            notes={[t("line", { line }), corrects && t("corrects", { amount: formatBankingMoney(moneyOf(corrects)) })]}
          >
            {(state === "ready" && matchOf(row)?.name) || input.recipient || t("noRecipient")}
          </NotedCell>
        </div>
        <span className="tw:tabular-nums">
          {item
            ? formatBankingMoney(readMoney(item.amount, item.currency))
            : `${input.amount} ${input.currency}`.trim()}
        </span>
        <Badge text={t(`state.${shown}`)} variant={TONES[shown]} />
      </div>
      {state === "choose" && (
        <div className="tw:flex tw:flex-col tw:gap-1 tw:sm:max-w-80">
          <span aria-hidden className="tw:text-sm">
            {question}
          </span>
          <Select
            ariaLabel={question}
            placeholder={t("choosePlaceholder")}
            options={options}
            value={options.find(({ value }) => value === choice) ?? null}
            onChange={(option) => option && onChoose(option.value)}
          />
        </div>
      )}
      {state === "error" &&
        row.errors.map((code) => (
          <p key={code} className="tw:text-sm tw:text-danger">
            {t([`rowError.${keyOf(code)}`, "rowError.generic"])}
          </p>
        ))}
    </li>
  );
}
