import { useInfiniteQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Drawer } from "@/kit/dialogs/Drawer";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { PersonCell } from "@/kit/table/PersonCell";
import { CustomerContactCard, CustomerNoteCard, CustomerStatsCard, SignUpHistoryCard } from "./customer-cards";
import { customerDetailsQuery, type CustomerRef } from "./customer-details";
import { CustomerSocialMediaSection } from "./CustomerSocialMediaSection";

interface CustomerDetailPanelProps extends CustomerRef {
  currency?: string;
  primaryEventId?: string;
  onPrevious?: () => void;
  onNext?: () => void;
  onClose: () => void;
}

export function CustomerDetailPanel({ brandId, customerId, currency, onClose }: CustomerDetailPanelProps) {
  const { t } = useTranslation("customers");
  const of = { brandId, customerId };
  const query = useInfiniteQuery(customerDetailsQuery(of));
  return (
    <Drawer open title={t("details.title")} onClose={onClose} panelClassName="tw:w-[860px]">
      <LoadState of={query} loading={<LoadingPanel rows={8} />} failedTitle={t("details.unavailable")}>
        {(details) => (
          <div key={customerId} className="tw:flex tw:flex-col tw:gap-4">
            <PersonCell
              name={details.customer.name}
              email={details.customer.email}
              imageUrl={details.customer.profileImageUrl}
              fbUserId={details.customer.fbUserId}
              {...(details.customer.isSubscriberOnly
                ? { note: t("table.subscriberOnly") }
                : {
                    eventsAttended: details.customer.visits,
                    eventsAttendedLabel: t("customerType.eventsAttended", { count: details.customer.visits }),
                    newBadgeText: t("customerType.new"),
                  })}
            />
            <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-4 tw:md:grid-cols-2">
              <div className="tw:flex tw:flex-col tw:gap-4">
                <CustomerStatsCard details={details} displayCurrency={currency} />
                <CustomerContactCard customer={details.customer} />
                <CustomerSocialMediaSection {...of} />
              </div>
              <div className="tw:flex tw:flex-col tw:gap-4">
                <CustomerNoteCard {...of} note={details.note} />
                <SignUpHistoryCard consents={details.consents} />
              </div>
            </div>
          </div>
        )}
      </LoadState>
    </Drawer>
  );
}
