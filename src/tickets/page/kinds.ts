/*
 * Maps each kind of type to its icon, walkthrough anchor and text keys, so that the components can
 * serve both kinds by looking up KINDS[kind]. The values are keys and not finished texts, which
 * the caller translates.
 */
import { eventTicketsInventoryWalkthrough } from "@/kit/walkthrough/definitions/tickets";

/**
 * Taken from the walkthrough's own definition, so the tour and the cards can't disagree about an
 * anchor's name.
 */
const { anchors } = eventTicketsInventoryWalkthrough;

/** All that differs between the ticket list and the table list. Texts are keys of the `events` catalogue. */
export const KINDS = {
  ticket: {
    list: "tickets",
    icon: "ticket",
    anchor: anchors.types,
    title: "eventTickets.ticketTypesTitle",
    noun: "ticket.rows.ticketType",
    loading: "eventTickets.loadingTicketTypes",
    failed: "eventTickets.ticketTypesFailed",
    emptyTitle: "eventTickets.noTicketTypesTitle",
    emptyMessage: "eventTickets.noTicketTypesMessage",
    create: "eventTickets.createTicketTypeButton",
    created: "eventTickets.ticketTypeCreated",
    updated: "eventTickets.ticketTypeUpdated",
    activate: "eventTickets.activateTicketType",
    deactivate: "eventTickets.deactivateTicketType",
    delete: "eventTickets.deleteTicketTypeLabel",
    cannotDelete: { orders: "eventTickets.cannotDeleteOrders", cart: "eventTickets.cannotDeleteCart" },
  },
  table: {
    list: "tables",
    icon: "people",
    anchor: anchors.tables,
    title: "eventTickets.tableTypesTitle",
    noun: "ticket.rows.tableType",
    loading: "eventTickets.loadingTableTypes",
    failed: "eventTickets.tableTypesFailed",
    emptyTitle: "eventTickets.noTableTypesTitle",
    emptyMessage: "eventTickets.noTableTypesMessage",
    create: "eventTickets.createTableTypeButton",
    created: "eventTickets.tableTypeCreated",
    updated: "eventTickets.tableTypeUpdated",
    activate: "eventTickets.activateTableType",
    deactivate: "eventTickets.deactivateTableType",
    delete: "eventTickets.deleteTableTypeLabel",
    cannotDelete: { orders: "eventTickets.cannotDeleteTableOrders", cart: "eventTickets.cannotDeleteTableCart" },
  },
} as const;
