/*
 * Loads one customer's details with a paged query and lays them out in a panel of cards. The pair
 * of brand and customer ids goes both into that query and to the sections that read or write by
 * themselves, while the other cards get parts of the loaded details. Orders arrive page by page:
 * the orders list is handed the orders loaded so far plus a callback that fetches the next page,
 * and the callback is left out when no page remains.
 */
import { useInfiniteQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { reportApiError } from "@/kernel/store/notices";
import type { PanelSteps } from "@/kit/dialogs/PanelNavigator";
import { RecordPanel } from "@/kit/dialogs/RecordPanel";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { PersonCell } from "@/kit/table/PersonCell";
import type { BrandCustomer } from "./brand-customer";
import { CustomerContactCard, CustomerNoteCard, CustomerStatsCard, SignUpHistoryCard } from "./customer-cards";
import { customerDetailsQuery, type CustomerRef } from "./customer-details";
import { CustomerOrdersList } from "./CustomerOrdersList";
import { CustomerSocialMediaSection } from "./CustomerSocialMediaSection";

interface CustomerDetailPanelProps extends CustomerRef, Pick<PanelSteps, "onPrevious" | "onNext"> {
  currency?: string;
  /**
   * Passed through to the orders list, where orders of this event get extra menu entries.
   */
  primaryEventId?: string;
  /**
   * Called from an order's panel when it leads to a customer other than the one shown here.
   */
  onOpenBrandCustomer: (customerId: string) => void;
  onClose: () => void;
}

export function CustomerDetailPanel(props: CustomerDetailPanelProps) {
  const { brandId, customerId, currency, primaryEventId, onPrevious, onNext, onOpenBrandCustomer, onClose } = props;
  const { t } = useTranslation("customers");
  const of = { brandId, customerId };
  const query = useInfiniteQuery(customerDetailsQuery(of));
  // Without throwOnError the promise would resolve even after a failed fetch, and the catch would
  // never report it. With cancelRefetch off, a call made during a running fetch doesn't cancel
  // that fetch and start another.
  const loadMore = () =>
    void query
      .fetchNextPage({ throwOnError: true, cancelRefetch: false })
      .catch((failure: unknown) => reportApiError(failure));
  const labels = { previousLabel: t("navigator.previousCustomer"), nextLabel: t("navigator.nextCustomer") };

  // Steps are passed only if there is a neighbour on at least one side. The key on the content
  // makes React remount it for another customer, so an order opened or a link being edited for the
  // previous one doesn't stay open.
  return (
    <RecordPanel
      title={t(query.isPending ? "details.loadingTitle" : "details.title")}
      steps={(onPrevious ?? onNext) && { onPrevious, onNext, ...labels }}
      onClose={onClose}
    >
      <LoadState of={query} loading={<LoadingPanel rows={8} />} failedTitle={t("details.unavailable")}>
        {(details) => (
          <div key={customerId} className="tw:flex tw:flex-col tw:gap-4">
            <CustomerHeading customer={details.customer} />
            <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-4 tw:md:grid-cols-[minmax(0,2fr)_minmax(0,3fr)]">
              <div className="tw:flex tw:flex-col tw:gap-4">
                <CustomerStatsCard details={details} displayCurrency={currency} />
                <CustomerContactCard customer={details.customer} />
                <CustomerSocialMediaSection {...of} />
              </div>
              <div className="tw:flex tw:flex-col tw:gap-4 tw:max-md:order-first">
                <CustomerOrdersList
                  {...of}
                  orders={details.orders}
                  email={details.customer.email}
                  primaryEventId={primaryEventId}
                  onLoadMore={query.hasNextPage ? loadMore : undefined}
                  isLoadingMore={query.isFetchingNextPage}
                  onOpenBrandCustomer={onOpenBrandCustomer}
                />
                <CustomerNoteCard {...of} note={details.note} />
                {details.consents && <SignUpHistoryCard customer={details.customer} consents={details.consents} />}
              </div>
            </div>
          </div>
        )}
      </LoadState>
    </RecordPanel>
  );
}

/**
 * Zero visits are passed as null, not as the number 0, while the label still gets the real count:
 * 3 visits give 3 and a label for 3, none give null and a label for 0.
 */
function CustomerHeading({ customer }: { customer: BrandCustomer }) {
  const { t } = useTranslation("customers");
  return (
    <PersonCell
      name={customer.name}
      email={customer.email}
      isEmailLink
      imageUrl={customer.profileImageUrl}
      fbUserId={customer.fbUserId}
      note={customer.isSubscriberOnly && t("table.subscriberOnly")}
      eventsAttended={customer.visits || null}
      eventsAttendedLabel={t("customerType.eventsAttended", { count: customer.visits })}
      newBadgeText={t("customerType.new")}
    />
  );
}
