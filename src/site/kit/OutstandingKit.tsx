/*
 * Lists the loans that are still out, with search, late and lost badges, and selection for taking
 * several back at once. Taking back is passed up to the parent, while marking lost and writing off
 * go through one shared dialog for a note. Tagged things that are lost are retired by changing the
 * kit item instead. The same table serves during and after the event, with other words once it is
 * over.
 */
import { useState } from "react";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { useColumn } from "@/kernel/lists/columns";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { EmptyState } from "@/kit/status/EmptyState";
import { useNow } from "@/kit/status/useNow";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { SelectionFrame } from "@/kit/table/SelectionFrame";
import { parseUtc } from "@/kit/values/parse-utc";
import { plainCode } from "@/kit/values/typed-search";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { kitItems } from "./kit-items";
import { useLostPropertyLabels } from "../lost-property/useLostPropertyLabels";
import { loanedThing, useKitActions, type KitLoan } from "./kit";

interface OutstandingKitProps {
  loans: KitLoan[];
  /** After the show the same list is what hasn't come back. */
  isOver: boolean;
  /**
   * Without it the table has no selection, row buttons or menu, and the assistant button is gone
   * too.
   */
  mayEdit: boolean;
  /**
   * Takes a list, so that one row's button and the whole selection can use the same callback.
   */
  onTakeBack: (loans: KitLoan[]) => void;
}

/**
 * Late means past the due time and not already marked as lost; a loan without a due time can't be
 * late. A thing due at 18:00 isn't late at 18:00 sharp, but is a moment after. The plus turns the
 * parsed date into milliseconds to compare with now.
 */
const isLate = ({ dueBackAt, lostAt }: KitLoan, now: number) => !!dueBackAt && !lostAt && +parseUtc(dueBackAt) < now;

/** Who has what, and what becomes of things that won't come back. */
export function OutstandingKit({ loans, isOver, mayEdit, onTakeBack }: OutstandingKitProps) {
  const { t, dateTimeLabel, movementLabel } = useLostPropertyLabels();
  const { eventId } = useWorkspace();
  const { markLost, writeOff, askOrin } = useKitActions(eventId);
  // The items are needed only for retiring: a loan carries its item's id, while the change has to
  // be given the item itself.
  const { change, rows: items } = useCollection(kitItems);
  const column = useColumn<KitLoan>();
  // The argument is a minute in milliseconds. The resulting time decides which rows get the late
  // badge.
  const now = useNow(60_000);
  const [selectedIds, setSelectedIds] = useState<ReadonlySet<string>>(new Set());
  // Keeps the loan together with what is to be done to it. The step is also part of the text keys,
  // as in notReturned.markLostTitle, so a new step needs texts to match.
  const [noting, setNoting] = useState<{ loan: KitLoan; step: "markLost" | "writeOff" }>();
  // Ids can stay ticked after their loan has left the list. Going through the loans drops those:
  // with three ticked and one returned meanwhile, the bar counts two and only two are passed on.
  const selected = loans.filter(({ id }) => selectedIds.has(id));
  // Picks the group of texts for the empty state and the table's label, so both change together
  // when the event ends.
  const words = isOver ? "notReturned" : "outstanding";

  // Has to stay below the hooks, because React needs them called in the same order on every
  // render, with or without loans.
  if (!loans.length) return <EmptyState iconName="tick-circle" title={t(`${words}.emptyTitle`)} />;

  /** A single thing isn't counted, so it is put out of use instead. */
  function retire({ itemId }: KitLoan): void {
    const item = items.find(({ id }) => id === itemId);
    // Changes the kit item's condition and not the loan. If the item isn't among the rows, nothing
    // happens.
    if (item) void change(item, { condition: "not_in_use" });
  }

  return (
    <>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
        <p className="tw:grow tw:text-ink-soft">{isOver ? t("notReturned.intro") : t("outstanding.title")}</p>
        {mayEdit && (
          <Button
            size="sm"
            variant="tertiary"
            data-confirms
            startIcon={<Icon name="sparkle" size={16} />}
            isLoading={askOrin.isPending}
            onClick={() => askOrin.start()}
          >
            {t("notReturned.askOrin")}
          </Button>
        )}
      </div>
      <DataTable
        aria-label={t(`views.${words}`)}
        data={loans}
        getRowId={({ id }) => id}
        isSearchable
        searchPlaceholder={t("outstanding.search")}
        initialSort={{ key: "holderName", direction: "asc" }}
        selection={
          mayEdit
            ? {
                selectedIds,
                onChange: setSelectedIds,
                // Names both the thing and its holder, as the same thing can be out with several
                // people.
                labelOf: ({ itemName, holderName }) => `${itemName}, ${holderName}`,
              }
            : undefined
        }
        getRowActions={
          mayEdit
            ? () => [
                {
                  type: "button",
                  content: t("actions.takeBack"),
                  buttonProps: { size: "sm", variant: "tertiary" },
                  onClick: (loan) => onTakeBack([loan]),
                },
              ]
            : undefined
        }
        rowMenu={
          mayEdit
            ? (loan) => [
                !loan.lostAt && {
                  label: t("notReturned.markLost"),
                  // The menu offers one of three steps, depending on the loan. One that isn't lost
                  // can be marked as lost; a lost one can be written off if it has no tag, or
                  // retired if it has. Writing off or retiring therefore comes only after marking
                  // as lost.
                  onClick: () => setNoting({ loan, step: "markLost" }),
                },
                loan.lostAt &&
                  !loan.itemTag && {
                    label: t("notReturned.writeOff"),
                    // Opens the note dialog, unlike retiring, which acts straight from the menu.
                    onClick: () => setNoting({ loan, step: "writeOff" }),
                  },
                loan.lostAt && loan.itemTag && { label: t("notReturned.retire"), onClick: () => retire(loan) },
              ]
            : undefined
        }
        columns={[
          {
            key: "holderName",
            title: t("outstanding.who"),
            sortable: true,
            width: "minmax(180px, 2fr)",
            render: ({ holderName }) => <span className="tw:font-medium tw:text-ink">{holderName}</span>,
          },
          {
            key: "itemName",
            title: t("list.name"),
            sortable: true,
            width: "minmax(180px, 2fr)",
            isMobileSummary: true,
            // Adds the tag in plain form to the text behind the cell, so that a row can be found
            // by its code as well. The cell itself shows only the thing and its lost badge.
            value: (loan) => `${loanedThing(loan)} ${plainCode(loan.itemTag ?? "")}`,
            render: (loan) => (
              <span className="tw:inline-flex tw:flex-wrap tw:items-center tw:gap-2">
                {loanedThing(loan)}
                {loan.lostAt && <Badge variant="danger" text={movementLabel("lost")} />}
              </span>
            ),
          },
          column.count("stillOut", t("list.out"), { width: "minmax(64px, 0.5fr)" }),
          {
            key: "outAt",
            title: t("outstanding.when"),
            sortable: true,
            width: "minmax(190px, 1.5fr)",
            // The due time is a note below the time it went out, and is left out for loans without
            // one. A lost loan keeps that note but loses the late badge, since isLate rules it
            // out.
            render: (loan) => (
              <NotedCell notes={loan.dueBackAt && t("outstanding.dueBack", { when: dateTimeLabel(loan.dueBackAt) })}>
                <span className="tw:inline-flex tw:items-center tw:gap-2">
                  {dateTimeLabel(loan.outAt)}
                  {isLate(loan, now) && <Badge variant="danger" text={t("outstanding.late")} />}
                </span>
              </NotedCell>
            ),
          },
        ]}
      />
      {selected.length > 0 && (
        <SelectionFrame
          aria-label={t("outstanding.selected", { count: selected.length })}
          count={t("outstanding.selected", { count: selected.length })}
        >
          <Button onClick={() => onTakeBack(selected)}>{t("actions.takeBack")}</Button>
        </SelectionFrame>
      )}
      {noting && (
        <ReasonDialog
          title={t(`notReturned.${noting.step}Title`, { item: noting.loan.itemName, count: noting.loan.stillOut })}
          body={t(`notReturned.${noting.step}Body`, { name: noting.loan.holderName, count: noting.loan.stillOut })}
          label={t("drawer.notes")}
          required={false}
          confirmLabel={t(`notReturned.${noting.step}`)}
          tone="danger"
          onConfirm={(note) => {
            // The loan may have changed while the note was being written, so the current one is
            // looked up by id. If it has left the list, the copy from when the dialog opened is
            // used.
            const loan = loans.find(({ id }) => id === noting.loan.id) ?? noting.loan;
            // Both actions take the same loan and note, which lets one dialog serve them; the note
            // is optional.
            return (noting.step === "markLost" ? markLost : writeOff)({ loan, note });
          }}
          onClose={() => setNoting(undefined)}
        />
      )}
    </>
  );
}
