import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { useWrite } from "@/kernel/form/useWrite";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { Callout } from "@/kit/status/Callout";
import { tableTypesQuery, ticketTypesQuery } from "@/tickets/inventory-queries";
import { TicketPicker } from "@/tickets/TicketPicker";
import { isGood, typeIdOf, type OrderTicket } from "./order";
import { useOrderRights } from "./order-rights";
import { changeTicketType, touchedBy, updateTicket } from "../order-service";
import type { OrderDialogProps } from "./OrderDialogs";
import { bulkUpdateNotice } from "./order-rules";
import { PriceStays } from "./PriceStays";
import { ResendAfterwards } from "./ResendAfterwards";

/**
 * Moves an order's valid tickets to another type or time slot. A table stays, as it seats several people. Another time
 * for the adults of a tour leaves the children's tickets and the day tickets in the order.
 */
export function ChangeTicketTypeModal(props: OrderDialogProps & { event: Event; tickets: OrderTicket[] }) {
  const { order, event, tickets, onClose } = props;
  const { t } = useTranslation("orders", { keyPrefix: "modal.ticketBulkUpdate" });
  const { t: common } = useTranslation();
  const rights = useOrderRights(event);
  const tables = useQuery(tableTypesQuery(event.id)).data?.map(({ id }) => id);
  const eligible = tickets.filter((ticket) => isGood(ticket) && !tables?.includes(typeIdOf(ticket)));
  const [current = "", ...others] = new Set(eligible.map(typeIdOf));
  // Tickets of several types have none in common to start from, or "Save" would move some that nobody chose to.
  const [choice, setChoice] = useState({ ticketTypeId: others.length ? "" : current, flagOverrideStock: false });
  const types = useQuery(ticketTypesQuery(event.id)).data;
  const typesById = new Map(types?.map((each) => [each.id, each]));
  const type = typesById.get(choice.ticketTypeId);
  const ofGroup = eligible.filter(
    (ticket) => (typesById.get(typeIdOf(ticket))?.slotGroupName ?? null) === type?.slotGroupName,
  );
  const ofKind = ofGroup.filter((ticket) => typesById.get(typeIdOf(ticket))?.displayName === type?.displayName);
  const alike = type?.slotGroupName && ofKind.length ? ofKind : ofGroup;
  const moving = alike.length ? alike : eligible;
  const isPart = moving.length < eligible.length;
  const moved = moving.filter((ticket) => typeIdOf(ticket) !== choice.ticketTypeId);
  const change = useWrite({
    async write(values: typeof choice, attempt) {
      if (!isPart) return changeTicketType(order, values, attempt);
      for (const { ticketHash } of moved)
        await updateTicket(order.eventId, ticketHash, { ticketTypeID: values.ticketTypeId });
    },
    refreshes: touchedBy(order),
    success: t("successUpdated"),
  });

  const notice = bulkUpdateNotice({
    orderTicketCount: tickets.length,
    eligibleTicketCount: eligible.length,
    saleInProgressTicketCount: tickets.filter(({ status }) => ["for sale", "sale in progress"].includes(status)).length,
  });
  const stock = type?.flagSoldOut ? 0 : (type?.realStock ?? 0);
  const lacksStock = !!type && stock < moved.length;
  const isBlocked = lacksStock && !choice.flagOverrideStock;

  return (
    <ConfirmModal
      isOpen
      size="md"
      title={t(event.flagTimeSlotsEnabled ? "changeTimeSlot" : "changeTicketType")}
      confirmLabel={common("save")}
      disabled={!type || isBlocked || !notice.canSave}
      isLoading={change.isPending}
      onConfirm={() => void change(choice).then(onClose, onClose)}
      onClose={onClose}
    >
      <div className="tw:flex tw:flex-col tw:gap-4 tw:text-ink">
        {!!type && eligible.length > 1 && (
          <p>{t(isPart ? "movesPart" : "movesAll", { moved: moving.length, total: eligible.length })}</p>
        )}
        {notice.noticeKey && <Callout iconName="warning">{t(notice.noticeKey, { count: notice.count })}</Callout>}
        <TicketPicker
          eventId={event.id}
          ariaLabel={t("labelTicketType")}
          placeholder={t("labelTicketType")}
          value={choice.ticketTypeId}
          onChange={(ticketTypeId) => setChoice({ ticketTypeId, flagOverrideStock: false })}
        />
        {!!type && !isBlocked && moved.length > 0 && (
          <>
            <PriceStays eventId={event.id} from={moved.map(typeIdOf)} to={choice.ticketTypeId} />
            <ResendAfterwards moved={moved} />
          </>
        )}
        {type?.active === false && <Callout>{t("ticketTypeDisabled")}</Callout>}
        {isBlocked && (
          <Callout role="alert" iconName="error-circle">
            {stock > 0 ? t("tooFewLeft", { count: stock, moved: moved.length }) : t("outOfStock")}
          </Callout>
        )}
        {rights.manage && (
          <SwitchField
            name="flagOverrideStock"
            label={t("overrideStock")}
            checked={choice.flagOverrideStock}
            disabled={!lacksStock || isPart}
            onChange={(_, flagOverrideStock) => setChoice({ ...choice, flagOverrideStock })}
          />
        )}
      </div>
    </ConfirmModal>
  );
}
