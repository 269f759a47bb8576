/*
 * Draws the contact side of an order, from its customer and the answers given to its traffic and
 * device, and a card for the event it belongs to. OrderContact gathers the values from the order
 * detail and hands most of them to Facts, which drops the empty ones and turns each remaining key
 * into a translated label. Small helpers within it make names into buttons where there is
 * something to open. OrderEventSummary works apart from that, and closes the modal before it
 * navigates to a page of the event.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { asset } from "@/kernel/asset";
import { buildPublicEventUrl, isEventPublished, type Event } from "@/kernel/events/event";
import { isDayUnknown } from "@/kernel/events/event-time";
import { useMay, useMayInBrand } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { EventSummaryCard } from "@/kit/display/EventSummaryCard";
import { formatPhoneDisplay } from "@/kit/phone/phone-numbers";
import { mailTo } from "@/kit/values/email-address";
import { customerEmailOf, fullName, type OrderDetail } from "./order";
import { OrderCustomer, useCopy, type OpenCustomer } from "./OrderCustomer";
import { PanelSection } from "./PanelSection";

/** The facts that have a value; nothing where none has. */
function Facts({ title, facts }: { title?: string; facts: Record<string, ReactNode> }) {
  // The keys of `facts` double as the names of their translations under this prefix, so a new fact
  // needs a text of the same name there.
  const { t } = useTranslation("orders", { keyPrefix: "detail.contactInfo" });
  // A plain test for truthiness: "", 0, false, null and undefined all count as having no value.
  // Callers rely on this and pass conditions such as `a && b` straight in as facts.
  const known = Object.entries(facts).filter(([, value]) => value);
  if (!known.length) return null;
  const list = (
    <DefinitionList className="tw:gap-y-3">
      {known.map(([name, value]) => (
        <DefinitionItem key={name} label={t(name)} className={title ? undefined : "tw:col-span-full"}>
          {value}
        </DefinitionItem>
      ))}
    </DefinitionList>
  );
  // Without a title the list comes bare, for a caller that already has a section open around it,
  // and its items then span the full width.
  return title ? <PanelSection title={title}>{list}</PanelSection> : list;
}

interface OrderContactProps {
  detail: OrderDetail;
  /**
   * When this is left out, people are shown as plain text and the button for the customer's
   * details is not drawn.
   */
  onOpenBrandCustomer?: OpenCustomer;
  onOpenRelatedOrder: (orderId: string) => void;
}

export function OrderContact({ detail, onOpenBrandCustomer, onOpenRelatedOrder }: OrderContactProps) {
  const { t } = useTranslation("orders", { keyPrefix: "detail" });
  const { order, device } = detail;
  const email = customerEmailOf(order);

  // `onClick` may arrive as false or "" because callers write `id && handler`; the text then comes
  // back without a button. An empty text comes back as it is too, so that Facts can leave out its
  // row instead of drawing an empty button.
  const linked = (text: string, onClick?: false | "" | (() => void)) =>
    text && onClick ? (
      <button type="button" className="tw:link tw:text-left" onClick={onClick}>
        {text}
      </button>
    ) : (
      text
    );
  // The name is shown where there is one, otherwise the email. The parameter `email` is this
  // person's own and hides the customer's address of the same name above.
  const person = (name: string, customerId: string, email: string) =>
    linked(name || email, customerId && onOpenBrandCustomer && (() => onOpenBrandCustomer({ customerId, email })));
  // A missing side is handed back as it is, which makes Facts skip its row. The link to the other
  // order appears only where the side has an `orderId`.
  const party = (side: OrderDetail["soldTo"]) =>
    side && (
      <>
        {person(side.name, side.customerId, side.email)}
        {side.orderId && <div>{linked(t("contactInfo.viewOrder"), () => onOpenRelatedOrder(side.orderId))}</div>}
      </>
    );
  // Lower case serves the lookup below only: "Mobile" matches "mobile" and gets its translated
  // name, while a type outside the three, say "Kiosk", is shown as it came, capital included.
  const deviceType = device.deviceType.toLowerCase();

  // The billing email is a fact of its own only where it differs from the customer's email in more
  // than capitals. The phone number falls back to its raw text when formatting yields nothing, and
  // the seller's name falls back to an email in the same way.
  return (
    <>
      <PanelSection
        title={t("contactInfo.customer")}
        // On a phone the columns follow one another, and whoever calls comes first.
        className="tw:max-md:order-first"
        action={
          onOpenBrandCustomer &&
          order.customerId && (
            <Button
              variant="tertiary"
              size="sm"
              onClick={() => onOpenBrandCustomer({ customerId: order.customerId, email })}
            >
              {t("customerDetails")}
            </Button>
          )
        }
      >
        <OrderCustomer order={order} isEmailLink />
        <Facts
          facts={{
            email: order.billingEmail && order.billingEmail.toLowerCase() !== email.toLowerCase() && (
              <>
                <a href={mailTo(order.billingEmail)} className="tw:link">
                  {order.billingEmail}
                </a>
                <div className="tw:text-xs tw:text-ink-faint">{t("contactInfo.orderEmailDiffersTooltip")}</div>
              </>
            ),
            phoneNumber: formatPhoneDisplay(detail.phone) || detail.phone,
            location: detail.location,
            soldBy: fullName(order.promoterFirstName, order.promoterLastName) || order.promoterEmail,
            referredBy: person(
              fullName(order.referrerFirstName, order.referrerLastName),
              order.referrerId,
              order.referrerEmail,
            ),
            boughtFrom: party(detail.boughtFrom),
            soldTo: party(detail.soldTo),
            giftedFrom: party(detail.giftedFrom),
            giftedTo: party(detail.giftedTo),
          }}
        />
      </PanelSection>
      {detail.dataCapture.length > 0 && (
        <PanelSection title={t("contactInfo.answersSection")}>
          <DefinitionList className="tw:gap-y-3">
            {detail.dataCapture.map(({ name, value }) => (
              <DefinitionItem key={name} label={name} className="tw:col-span-full tw:[&_dt]:wrap-anywhere">
                {value}
              </DefinitionItem>
            ))}
          </DefinitionList>
        </PanelSection>
      )}
      <Facts title={t("contactInfo.trafficSection")} facts={detail.traffic} />
      <Facts
        title={t("contactInfo.deviceSection")}
        facts={{
          ...device,
          deviceType: ["mobile", "tablet", "desktop"].includes(deviceType)
            ? t(`contactInfo.deviceTypes.${deviceType}`)
            : device.deviceType,
        }}
      />
    </>
  );
}

interface OrderEventSummaryProps {
  event: Event;
  /** The tickets say when to come, such as to one of a run of performances. */
  hasOwnTimes: boolean;
  onCloseModal: () => void;
}

export function OrderEventSummary({ event, hasOwnTimes, onCloseModal }: OrderEventSummaryProps) {
  const { t } = useTranslation("orders", { keyPrefix: "detail" });
  const { t: ofEvents } = useTranslation("events");
  const navigate = useNavigate();
  const copy = useCopy();
  // Decides whether the brand's name on the card leads to the brand's details; without the right
  // it gets no target.
  const managesBrand = useMayInBrand(event.owner.id, "brand.manage");
  // Decides where the "open" entry leads: to the event's `details` with this right, otherwise to
  // the event's address without a page.
  const managesEvent = useMay("event.manage");
  /** Without a page, to the first that the user may open. */
  const goTo =
    (page = "") =>
    () => {
      // goTo hands back a handler, so `goTo("orders")` in the menu below does nothing until the
      // click. With the default page the path ends in a slash: event 7 gives /event/7/.
      onCloseModal();
      void navigate(`/event/${event.id}/${page}`);
    };
  // Either a slug or a consumer site is enough to build the address, and whether the event is
  // published goes into it together with the preview key.
  const link =
    event.slug || event.consumerSite
      ? buildPublicEventUrl(event, "event", isEventPublished(event), event.previewKey)
      : "";
  // The card gets no start date where the tickets have times of their own, as the event's date
  // could contradict them. The "postponed" label depends on the event's day alone, and the full
  // image is used only where there is no thumbnail.
  return (
    <EventSummaryCard
      variant="card"
      name={event.displayName}
      onClick={goTo()}
      brandLabel={event.owner.displayName}
      brandTo={managesBrand ? `/brand/${event.owner.id}/details` : undefined}
      imageUrl={asset(event.thumbnailURL || event.imageURL)}
      startDate={hasOwnTimes ? undefined : event.startDate}
      dateLabel={isDayUnknown(event) ? ofEvents("eventCard.status.postponed") : undefined}
      place={event.venue?.displayName}
      menuItems={[
        { key: "open", label: t("openEvent"), onClick: goTo(managesEvent ? "details" : "") },
        { key: "link", label: t("copyEventLink"), onClick: () => void copy(link) },
        { key: "orders", label: t("viewOrders"), onClick: goTo("orders") },
      ]}
    />
  );
}
