// The three lists of the membership form. Each row is edited in a dialog.
import { useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { withEdits } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { SortableList } from "@/kit/drag/SortableList";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useField } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { DataTable } from "@/kit/table/DataTable";
import { timeSlotGroupsQuery } from "../inventory-queries";
import { ITEM_TYPES, itemTypeText, numbered } from "./membership-rules";
import type { AdditionalItem, TicketRow } from "./memberships";

/**
 * A list of the form, with the row that is being edited; a new one has the index behind the last. A form without changes
 * follows a colleague's save, which may have moved that row in the list.
 */
function useRows<Row>(name: string, tidy = (rows: Row[]) => rows) {
  const { t } = useTranslation();
  const { value: rows, set } = useField<Row[]>(name);
  // The rows are kept along with the index because the index is a place in that list, and the
  // field's rows may be replaced while the dialog is open.
  const [opened, setOpened] = useState<{ rows: Row[]; index: number }>();
  // Adding, editing, removing and reordering all pass through here, so `tidy` sees the list after
  // each of them.
  const replace = (next: Row[]) => set(tidy(next));
  // Submits the dialog's row. It relies on `opened` being set, which holds as long as the dialog
  // is open.
  function put(row: Row) {
    const before = opened!.rows;
    // The edit is made in the list as it was on opening and then carried over to the present one.
    // Opened on Cake in [Tea, Cake, Badge], with Tea removed since, Scone gives [Scone, Badge];
    // writing to index 1 of the present rows would have replaced Badge. A new row has an index
    // equal to the length, where `toSpliced` removes nothing and appends.
    replace(withEdits({ rows }, { rows: before }, { rows: before.toSpliced(opened!.index, 1, row) }).rows);
  }
  return {
    rows,
    replace,
    edited: opened?.rows[opened.index],
    // No row exists at this index, so `edited` stays undefined. That is how the cards know to
    // start from blank values and to choose the title for adding.
    add: () => setOpened({ rows, index: rows.length }),
    dialog: {
      isOpen: !!opened,
      draftName: false as const,
      onSubmit: put,
      // Clears the remembered rows too, so the next opening starts from the list of that moment.
      onClose: () => setOpened(undefined),
    },
    // `at` is a place in the rows of this render. Removing works on these rows directly, as there
    // is no time between the click and the change in which they could move.
    getActions: (at: number) => [
      { label: t("edit"), onClick: () => setOpened({ rows, index: at }) },
      { label: t("remove"), variant: "danger" as const, onClick: () => replace(rows.toSpliced(at, 1)) },
    ],
  };
}

interface RowsCardProps {
  title: string;
  subtitle?: string;
  addLabel: string;
  /** Without it nothing can be added. */
  onAdd?: () => void;
  /**
   * Holds the list and also the dialog that edits its rows.
   */
  children: ReactNode;
}

/**
 * A missing `onAdd` disables the button instead of hiding it, so the card keeps its shape and the
 * subtitle can tell why.
 */
const RowsCard = ({ addLabel, onAdd, children, ...header }: RowsCardProps) => (
  <Card {...header} contentClassName="tw:flex tw:flex-col tw:gap-3">
    {children}
    <Button variant="tertiary" fitContent disabled={!onAdd} startIcon={<Icon name="plus" />} onClick={onAdd}>
      {addLabel}
    </Button>
  </Card>
);

/**
 * The keys are also the names of the form's fields, since TicketRowsCard passes its `name` to
 * `useRows`. A further key would need a field of ticket rows by that name.
 */
const TICKET_TEXTS = {
  base: { title: "giftCard.ticketTypes", add: "membership.addTicketType", edit: "membership.editTicketType" },
  guests: {
    title: "membership.freeAdmission",
    add: "membership.addFreeAdmission",
    edit: "membership.editFreeAdmission",
  },
};

export function TicketRowsCard({ eventId, name }: { eventId: string; name: keyof typeof TICKET_TEXTS }) {
  const { t } = useTranslation("events");
  // Supplies both the choices in the dialog and the names in the table; a row itself stores just
  // the id of its group.
  const groups = useQuery(timeSlotGroupsQuery(eventId));
  // The table's menu finds a row's place with `indexOf`, which compares by identity. This works
  // because the table gets these same row objects, and it tells two rows with equal values apart.
  const { rows, edited, add, dialog, getActions } = useRows<TicketRow>(name);
  const options = (groups.data ?? []).map(({ id, groupName }) => ({ value: id, label: groupName }));
  // Waits for success, as the options are also empty while the groups load or after a failure.
  // Otherwise adding would be blocked and time slots asked for before it is known that there are
  // none.
  const hasNoGroups = groups.isSuccess && !options.length;
  const texts = TICKET_TEXTS[name];
  return (
    <RowsCard
      title={t(texts.title)}
      subtitle={
        name === "guests"
          ? t("membership.freeAdmissionWithMainTicket")
          : t(hasNoGroups ? "membership.needsTimeSlots" : "membership.ticketsHint")
      }
      addLabel={t(texts.add)}
      onAdd={hasNoGroups ? undefined : add}
    >
      {rows.length > 0 && (
        <DataTable
          variant="embedded"
          aria-label={t(texts.title)}
          data={rows}
          getRowId={(_, index) => index}
          columns={[
            {
              key: "type",
              title: t("performance.ticketType"),
              isMobileSummary: true,
              isPrimaryTextColor: true,
              // Gives undefined while the groups are loading, or when the row's group is not among
              // them.
              render: (row) => options.find(({ value }) => value === row.ticketTypeGroupId)?.label,
            },
            {
              key: "count",
              title: t("common:quantity"),
              align: "right",
              isMobileSummary: true,
              renderMobile: ({ count }) => `× ${count}`,
            },
          ]}
          rowMenu={(row) => getActions(rows.indexOf(row))}
        />
      )}
      <FormDialog<TicketRow>
        {...dialog}
        title={t(edited ? texts.edit : "membership.detailsTitle")}
        initialValues={edited ?? { ticketTypeGroupId: "", count: null }}
      >
        <FieldRow>
          <SelectField
            name="ticketTypeGroupId"
            label={t("performance.ticketType")}
            options={options}
            isLoading={groups.isLoading}
            required
          />
          <NumberField name="count" label={t("common:quantity")} min={1} required />
        </FieldRow>
      </FormDialog>
    </RowsCard>
  );
}

/**
 * Shared by the heading and the rows so that their columns line up: handle, name with type,
 * quantity, menu. The heading has no handle and therefore starts in the second column.
 */
const ITEM_GRID = "tw:grid tw:grid-cols-[32px_minmax(0,1fr)_56px_32px] tw:items-center tw:gap-2";
/**
 * Name and type stand below each other on narrow screens and side by side from the `sm` width on,
 * where the heading shows "Type" as well.
 */
const NAME_AND_TYPE = "tw:grid tw:gap-x-2 tw:wrap-anywhere tw:sm:grid-cols-2";

export function AdditionalItemsCard() {
  const { t } = useTranslation("events");
  // `numbered` rewrites `sortOrder` from the position after each change. With Clay 1 and Glaze 2,
  // removing Clay makes Glaze 1, and the 0 that a new item starts with is replaced as soon as it
  // is put in the list.
  const { rows, replace, edited, add, dialog, getActions } = useRows<AdditionalItem>("additionalItems", numbered);
  // Built from the known types. A stored type outside them has no option here, and its row falls
  // back to `itemTypeText`, which would turn "gift-voucher" into "Gift voucher".
  const options = Object.entries(ITEM_TYPES).map(([value, key]) => ({
    value,
    label: t(`membership.itemTypes.${key}`),
  }));
  return (
    <RowsCard title={t("membership.additionalItems")} addLabel={t("membership.addAdditionalItem")} onAdd={add}>
      {rows.length > 0 && (
        <div>
          <div aria-hidden className={`${ITEM_GRID} tw:px-2 tw:pb-2 tw:text-sm tw:wrap-normal tw:text-ink-soft`}>
            <div className={`${NAME_AND_TYPE} tw:col-start-2`}>
              <span>{t("common:name")}</span>
              <span className="tw:max-sm:hidden">{t("common:type")}</span>
            </div>
            <span className="tw:text-right">{t("common:quantity")}</span>
          </div>
          <SortableList
            aria-label={t("membership.additionalItems")}
            items={rows}
            // By name, so that the focus follows a row that is moved; equal names are counted.
            getItemId={({ name }, index) => `${name} ${rows.slice(0, index).filter((row) => row.name === name).length}`}
            getItemLabel={({ name }) => name}
            onReorder={replace}
            itemClassName="tw:border tw:border-line tw:bg-surface"
            renderItem={({ name, type, quantity }, { index, handle }) => (
              <div className={`${ITEM_GRID} tw:px-2 tw:py-1.5`}>
                {handle}
                <div className={NAME_AND_TYPE}>
                  <span className="tw:font-medium">{name}</span>
                  <span className="tw:text-ink-soft">
                    {options.find(({ value }) => value === type)?.label ?? itemTypeText(type)}
                  </span>
                </div>
                <span className="tw:text-right tw:tabular-nums">{quantity}</span>
                <RowMenu name={name} actions={getActions(index)} />
              </div>
            )}
          />
        </div>
      )}
      <FormDialog<AdditionalItem>
        {...dialog}
        title={t(edited ? "membership.editItem" : "membership.addAdditionalItem")}
        initialValues={edited ?? { name: "", type: "", quantity: 1, sortOrder: 0 }}
      >
        <TextField name="name" label={t("common:name")} required isFirst />
        <FieldRow>
          <SelectField name="type" label={t("common:type")} options={options} required />
          <NumberField name="quantity" label={t("common:quantity")} min={1} required />
        </FieldRow>
      </FormDialog>
    </RowsCard>
  );
}
