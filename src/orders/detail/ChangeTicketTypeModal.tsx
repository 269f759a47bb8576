/*
 * Moves tickets of an order to another type or time slot. The tickets are narrowed in steps: open
 * ones, then either tables or the rest, then those of the chosen source, then those not yet at the
 * target. Source and target are state with derived defaults, and the stock check and the kind of
 * request follow from them on each render. Saving first checks that the tickets are unchanged,
 * then sends one request for the order or one per ticket, and the dialog closes after success and
 * failure alike.
 */
import { useQuery } from "@tanstack/react-query";
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useWrite } from "@/kernel/form/useWrite";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { FormControl } from "@/kit/form/FormControl";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { noted, sentences } from "@/kit/values/sentences";
import { tableTypesQuery, ticketTypesQuery } from "@/tickets/inventory-queries";
import { TicketPicker } from "@/tickets/TicketPicker";
import { isGood, statusOf, ticketsAsSeen, typeIdOf, type OrderTicket } from "./order";
import { useOrderRights } from "./order-rights";
import { awaitsHolder, changeTicketType, orderQuery, touchedBy, updateTicket } from "../order-service";
import type { OrderDialogProps } from "./OrderDialogs";
import { bulkUpdateNotice } from "./order-rules";
import { PriceStays } from "./PriceStays";
import { ResendAfterwards } from "./ResendAfterwards";
import { useTicketNamer } from "./useTicketNamer";

/**
 * A choice in the source list that stands beside real type ids, so it must never be used as a
 * target.
 */
const ALL = "all";

/**
 * Moves an order's valid or unpaid tickets to another type or time slot. A table seats several people: it stays among other
 * tickets, and an order of nothing but tables moves to another table. Of several types or times, the user says which: a
 * family's other visit and the children's tickets mustn't go along.
 */
export function ChangeTicketTypeModal(props: OrderDialogProps & { event: Event; tickets: OrderTicket[] }) {
  const { order, event, tickets, onClose } = props;
  const { t } = useTranslation("orders", { keyPrefix: "modal.ticketBulkUpdate" });
  const { t: common } = useTranslation();
  const nameOf = useTicketNamer(event.id);
  const movingId = useId();
  const rights = useOrderRights(event);
  const tables = useQuery(tableTypesQuery(event.id)).data;
  // Until the tables have loaded, no type counts as one.
  const isTable = (typeId: string) => !!tables?.some(({ id }) => id === typeId);
  const open = tickets.filter((ticket) => isGood(ticket) || statusOf(ticket) === "pending");
  // The length check matters because every() is true for an empty list, and an order without open
  // tickets would count as all tables.
  const hasOnlyTables = open.length > 0 && open.every((ticket) => isTable(typeIdOf(ticket)));
  // Keeps one kind. Two tickets and a table give the two tickets; two tables alone give both
  // tables.
  const eligible = open.filter((ticket) => isTable(typeIdOf(ticket)) === hasOnlyTables);
  const inOrder = [...new Set(eligible.map(typeIdOf))];
  // The default applies while the user hasn't chosen. An order with a single type needs no
  // question and starts with that type; with several, nothing is selected until the user picks.
  const [from = inOrder.length === 1 ? inOrder[0]! : "", setFrom] = useState<string>();
  // Starts at the source type, so the picker shows where the tickets are now and nothing counts as
  // moved yet. With all types as the source there is no single current type, and the target starts
  // empty.
  const [to = from === ALL ? "" : from, setTo] = useState<string>();
  const [flagOverrideStock, setOverride] = useState(false);
  const types = useQuery(ticketTypesQuery(event.id)).data;
  const type = (hasOnlyTables ? tables : types)?.find(({ id }) => id === to);
  const moving = eligible.filter((ticket) => from === ALL || typeIdOf(ticket) === from);
  // With three eligible tickets and two of the chosen type this is true, and the two are then sent
  // one by one so that the third stays.
  const isPart = moving.length < eligible.length;
  // The request for a whole order takes only valid tickets.
  const isOneByOne = isPart || hasOnlyTables || !moving.every(isGood);
  // Tickets already of the target type need no move. They take no stock and, when sent one by one,
  // no request.
  const moved = moving.filter((ticket) => typeIdOf(ticket) !== to);
  const sent = moved.filter(isGood);
  // Each label carries its number of tickets. The first ticket of a group can be read without a
  // check, because the types were collected from these same tickets.
  const sources = inOrder.map((value) => {
    const own = eligible.filter((ticket) => typeIdOf(ticket) === value);
    return { value, label: noted(nameOf(own[0]!), own.length) };
  });
  // At another time, a family's children would be there on adults' tickets.
  if (!event.flagTimeSlotsEnabled) sources.push({ value: ALL, label: noted(common("all"), eligible.length) });
  const change = useWrite({
    async write(ticketTypeId: string, attempt) {
      // A colleague may have moved the same family, or handed a ticket to somebody who is on their way.
      await checkUnchanged(orderQuery(order), { tickets }, ticketsAsSeen);
      // Stays false for the whole-order request. Among single updates, one ticket that waits for
      // its holder is enough to change the success message.
      let isPending = false;
      if (!isOneByOne) await changeTicketType(order, { ticketTypeId, flagOverrideStock }, attempt);
      else
        for (const { ticketHash } of moved) {
          // The request has its own statement on purpose: ||= skips its right side once isPending
          // is true, and the remaining tickets would not be updated if the call stood there. They
          // go one after another, and an error ends the loop.
          const answer = await updateTicket(order.eventId, ticketHash, { ticketTypeID: ticketTypeId });
          isPending ||= awaitsHolder(answer);
        }
      return isPending;
    },
    refreshes: touchedBy(order),
    success: (isPending) => (isPending ? common("orders:modal.ticketEdit.successUpdatedPending") : t("successUpdated")),
  });

  const notice = bulkUpdateNotice({
    orderTicketCount: tickets.length,
    eligibleTicketCount: eligible.length,
    saleInProgressTicketCount: tickets.filter(({ status }) => ["for sale", "sale in progress"].includes(status)).length,
  });
  // Sold out counts as none left, whatever the figures say. Otherwise realStock goes before stock,
  // a missing figure counts as 0, and so does a negative one.
  const stock = type?.flagSoldOut ? 0 : Math.max(0, type?.realStock ?? type?.stock ?? 0);
  // Compares with the tickets that really move: 2 left for 3 moved is too few, while 3 would do.
  // The override lifts the block, and its switch is offered just for the whole-order request, the
  // one that sends the flag.
  const lacksStock = !!type && stock < moved.length;
  const isBlocked = lacksStock && !flagOverrideStock;

  return (
    <ConfirmModal
      isOpen
      size="md"
      title={t(event.flagTimeSlotsEnabled ? "changeTimeSlot" : "changeTicketType")}
      confirmLabel={common("save")}
      disabled={!type || !moving.length || isBlocked || !notice.canSave}
      isLoading={change.isPending}
      onConfirm={() => void change(to).then(onClose, onClose)}
      onClose={onClose}
    >
      <div className="tw:flex tw:flex-col tw:gap-4 tw:text-ink">
        {!!type && eligible.length > 1 && !isPart && <p>{t("movesAll", { total: eligible.length })}</p>}
        {notice.noticeKey && <Callout iconName="warning">{t(notice.noticeKey, { count: notice.count })}</Callout>}
        {inOrder.length > 1 && (
          <FormControl label={t("labelMoving")} htmlFor={movingId}>
            <Select
              id={movingId}
              options={sources}
              value={sources.find(({ value }) => value === from)}
              onChange={(source) => {
                // A new source makes the old target and override meaningless. Clearing the target
                // brings its default back, and the picker is keyed by the source, so it starts
                // anew too.
                setFrom(source?.value);
                setTo(undefined);
                setOverride(false);
              }}
            />
          </FormControl>
        )}
        <TicketPicker
          key={from}
          eventId={event.id}
          withTables={hasOnlyTables}
          filter={({ id }) => isTable(id) === hasOnlyTables}
          ariaLabel={t("labelTicketType")}
          placeholder={t("labelTicketType")}
          disabled={!moving.length}
          value={to}
          onChange={(ticketTypeId) => {
            setTo(ticketTypeId);
            // The override was given for the previous target's stock and must be given again for
            // this one.
            setOverride(false);
          }}
        />
        {!!type && !isBlocked && moved.length > 0 && (
          <>
            <PriceStays eventId={event.id} from={moved.map(typeIdOf)} to={to} />
            {sent.length > 0 && <ResendAfterwards tickets={sent} />}
          </>
        )}
        {type?.active === false && <Callout>{t("ticketTypeDisabled")}</Callout>}
        {isBlocked && (
          <Callout role="alert" iconName="error-circle">
            {sentences(
              stock > 0 ? t("tooFewLeft", { count: stock, moved: moved.length }) : t("outOfStock"),
              rights.manage && isOneByOne && t("raiseStock"),
            )}
          </Callout>
        )}
        {rights.manage && !isOneByOne && (
          <SwitchField
            name="flagOverrideStock"
            label={t("overrideStock")}
            checked={flagOverrideStock}
            disabled={!lacksStock}
            onChange={(_, isOn) => setOverride(isOn)}
          />
        )}
      </div>
    </ConfirmModal>
  );
}
