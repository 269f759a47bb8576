/*
 * Fetches an event's ticket types, table types and add-ons side by side and passes them to the
 * children function as one inventory once there is a type to issue. Until then it renders a modal
 * of its own, with loading rows, an empty state or a retry panel. Missing add-ons alone don't hold
 * the children back.
 */
import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { addOnsQuery, tableTypesQuery, ticketTypesQuery } from "@/tickets/inventory-queries";
import { typesOf, type GuestInventory } from "./guest-inventory";

interface WithInventoryProps {
  eventId: string;
  title: string;
  /** For what else decides how the dialog opens. */
  isWaiting?: boolean;
  onClose: () => void;
  /**
   * Called during this component's own render and only on some renders, so it must not call hooks
   * itself; a component that it returns may.
   */
  children: (inventory: GuestInventory) => ReactNode;
}

/** Stands in for a dialog that issues tickets, until there is something to issue. */
export function WithInventory({ eventId, title, isWaiting, onClose, children }: WithInventoryProps) {
  const { t } = useTranslation("customers", { keyPrefix: "customerForms" });
  const tickets = useQuery(ticketTypesQuery(eventId));
  const tables = useQuery(tableTypesQuery(eventId));
  const addOns = useQuery(addOnsQuery(eventId));
  const inventory = {
    tickets: tickets.data ?? [],
    tables: tables.data ?? [],
    addOns: addOns.data?.filter(({ isGroup }) => !isGroup) ?? [],
  };
  const lists = [tickets, tables, addOns];
  // A failed query counts as fetched, so an error ends the loading state and leads to the retry
  // panel; cached data skips loading altogether.
  const isLoading = isWaiting || lists.some(({ isFetched, data }) => !isFetched && !data);
  if (!isLoading && tickets.data && typesOf(inventory).length) return children(inventory);

  return (
    <BaseModal isOpen size="lg" title={title} onClose={onClose}>
      {isLoading ? (
        <section aria-label={t("loadingInventory")}>
          <LoadingPanel rows={5} />
        </section>
      ) : tickets.data && tables.data ? (
        <EmptyState
          iconName="guest-tickets"
          title={t("noIssuableInventory")}
          description={t("noIssuableInventoryMessage")}
        />
      ) : (
        <RetryPanel onRetry={() => Promise.all(lists.map((each) => each.refetch()))} />
      )}
    </BaseModal>
  );
}
