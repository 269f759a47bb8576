/*
 * Shows how an event's buyers pay and lets the user choose another of the brand's payment methods.
 * One query brings both the event's current method and the selectable ones; from these the card
 * draws the method, an invitation to choose, or a pointer to where the brand sets up its money.
 * The card's button opens the picker, or a notice instead once a set method has paid orders. A
 * choice made in the picker goes through `assign`: success closes the dialog, failure leaves it
 * open with a message.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { failureMessage } from "@/kernel/api/failures";
import type { Event } from "@/kernel/events/event";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useMayInBrand } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import type { BrandPaymentMethod } from "../payment-method-service";
import { useMoneyDestination } from "../../useMoneyDestination";
import { paymentProviderLabel } from "../method-readings";
import { PaymentMethodCard } from "../PaymentMethodCard";
import { PaymentMethodPicker } from "../PaymentMethodPicker";
import { assignPaymentMethod, eventPaymentMethodQuery, type EventPaymentMethod } from "./event-payment-service";
import { useBrandWrite } from "../../requests/useBrandWrite";

const useTexts = () => useTranslation("events", { keyPrefix: "eventPaymentMethod" }).t;

/**
 * Text keys by the brand's money destination, used when the event has no method and none can be
 * selected. While the destination is undefined, the lookup falls back to "none".
 */
const MESSAGES = {
  method: "noMethodsMessage",
  vault: "toVaultMessage",
  ownBank: "toOwnBankMessage",
  bank: "toBankMessage",
  none: "noMethodsMessage",
};

export function EventPaymentMethodSection({ event }: { event: Event }) {
  const t = useTexts();
  const state = useQuery(eventPaymentMethodQuery(event.id));
  // Until the query has data, `current` is undefined and `options` empty. Code outside `LoadState`
  // runs in that state too, hence the optional chaining on `current` below.
  const { current, options = [] } = state.data ?? {};
  const destination = useMoneyDestination(event.owner.id, event);
  const managesBrand = useMayInBrand(event.owner.id, "brand.manage");
  // One state for both dialogs, so the picker and the locked notice can't be open together.
  const [dialog, setDialog] = useState<"picker" | "locked">();
  const [error, setError] = useState<string>();
  // No failure text is given here, since `applyPaymentMethod` puts the failure into the picker
  // itself.
  const assign = useBrandWrite({
    brandId: event.owner.id,
    write: (methodId: string, attempt) => assignPaymentMethod(event.id, methodId, attempt),
    refreshes: { eventId: event.id },
    success: t("updateSuccess"),
  });

  // Clears the error as well, or the picker would open the next time with the message of an
  // earlier attempt.
  function close() {
    setDialog(undefined);
    setError(undefined);
  }
  // The picker stays open while the write runs and after it fails, so the user can apply again
  // without starting over. An older message is removed first, so it isn't shown beside the new
  // attempt.
  function applyPaymentMethod(methodId: string) {
    setError(undefined);
    assign(methodId).then(close, (failure: unknown) => {
      claimFailure(failure);
      setError(failureMessage(failure, t("updateError")));
    });
  }

  const vault = `/brand/${event.owner.id}/banking/events/${event.id}`;
  // An event that has taken paid orders although the brand now has no destination gets its own
  // wording. With paid orders and the destination "vault", for instance, this is false, and the
  // vault message is shown under the usual title.
  const isKept = !!current?.hasPaidOrders && destination === "none";
  // Shown when nothing is set and nothing can be selected. The button is for those who may manage
  // the brand: it leads to this event's banking page for "vault", and to the brand's payments page
  // for any other destination.
  const noMethods = (
    <EmptyState
      iconName="payments"
      title={t(isKept ? "keptTitle" : "noMethodsTitle")}
      description={t(isKept ? "keptMessage" : MESSAGES[destination ?? "none"])}
      actions={
        managesBrand && (
          <Button
            as={Link}
            to={destination === "vault" ? vault : `/brand/${event.owner.id}/payments`}
            variant="tertiary"
          >
            {t(destination === "vault" ? "openVault" : "goToBrandPayments")}
          </Button>
        )
      }
    />
  );
  // Older events have no method id but may carry a description or a provider in words, so any one
  // of the three counts as set. Empty texts don't.
  const isSet = !!(current?.brandPaymentMethodId || current?.paymentMethod || current?.provider);
  const unset = options.length ? (
    <EmptyState iconName="payments" title={t("emptyTitle")} description={t("emptyMessage")} />
  ) : (
    noMethods
  );

  // The header button needs a set method or at least one option, so it is absent while loading.
  // Paid orders lock the choice only where a method is set: an event with paid orders but no
  // method still opens the picker.
  return (
    <Card
      title={t("title")}
      rightAction={
        (isSet || options.length > 0) && (
          <Button
            variant="tertiary"
            size="sm"
            onClick={() => setDialog(isSet && current?.hasPaidOrders ? "locked" : "picker")}
          >
            {t(isSet ? "changePaymentMethod" : "selectPaymentMethod")}
          </Button>
        )
      }
    >
      <LoadState of={state} failedTitle={t("loadError")} loading={<LoadingPanel rows={2} />}>
        {(loaded) => (
          <div className="tw:flex tw:flex-col tw:gap-3">
            {isSet ? <CurrentMethod {...loaded} /> : unset}
            {isSet && loaded.current.hasPaidOrders && <Callout iconName="lock">{t("lockedAlert")}</Callout>}
          </div>
        )}
      </LoadState>
      {dialog === "picker" && (
        <PaymentMethodPicker
          methods={options}
          currentMethodId={current?.brandPaymentMethodId}
          isSaving={assign.isPending}
          error={error}
          applyLabel={t("pickerApply")}
          emptyText={t("pickerEmpty")}
          onApply={applyPaymentMethod}
          onClose={close}
        />
      )}
      <BaseModal isOpen={dialog === "locked"} destroyOnClose size="sm" title={t("lockedModalTitle")} onClose={close}>
        <p className="tw:font-medium">{t("lockedModalSubtitle")}</p>
        <p className="tw:mt-1 tw:text-ink-soft">{t("lockedModalBody")}</p>
      </BaseModal>
    </Card>
  );
}

/**
 * Draws a set method either as the brand's card or, without a method id, as the plain words the
 * event carries.
 */
function CurrentMethod({ current, options }: { current: EventPaymentMethod; options: BrandPaymentMethod[] }) {
  const t = useTexts();
  // Looked up among the selectable methods because those records carry the current standing. If
  // the id isn't there, the event's own copy is drawn without status and default badge.
  const listed = options.find(({ id }) => id === current.brandPaymentMethodId);
  // One that was archived still takes this event's payments, but its standing in the brand is no longer told.
  if (current.brandPaymentMethodId)
    return <PaymentMethodCard method={listed ?? current} showStatus={!!listed} showDefaultBadge={!!listed} />;
  // Reached by events without a method id. Missing words become a dash, while the custom
  // information is left out altogether when empty.
  return (
    <DefinitionList>
      <DefinitionItem label={t("legacyPaymentMethodLabel")}>{current.paymentMethod || "—"}</DefinitionItem>
      <DefinitionItem label={t("legacyProviderLabel")}>{paymentProviderLabel(current.provider) || "—"}</DefinitionItem>
      {current.customPaymentInfo && (
        <DefinitionItem label={t("legacyCustomInfoLabel")}>{current.customPaymentInfo}</DefinitionItem>
      )}
    </DefinitionList>
  );
}
