/*
 * Draws a brand's payment methods page and decides which of its dialogs is open. One query for the
 * methods feeds the table, the empty state, the provider hook and the condition on the add dialog.
 * Row actions run either to the provider hook, to the default and archive mutations, which bring
 * their own dialogs, or to local state for renaming. An embedded provider screen opens when the
 * provider hook reports one, and closing it refreshes the brand.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { isAccessDeniedError } from "@/kernel/api/failures";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { refreshBrand } from "@/kernel/cache/refresh";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { sentences } from "@/kit/values/sentences";
import { paymentMethodsQuery, type BrandPaymentMethod } from "./payment-method-service";
import { useMoneyDestination } from "../useMoneyDestination";
import { BrandAssistantSalesSection } from "./BrandAssistantSalesSection";
import { ConnectModal } from "./connect/ConnectModal";
import { paymentProviderOptions } from "./method-choices";
import { AddPaymentMethodDialog, RenamePaymentMethodDialog } from "./method-dialogs";
import { PaymentMethodsTable } from "./PaymentMethodsTable";
import { StripeAccountMoveNotice } from "./StripeAccountMoveNotice";
import { useBrandPaymentMethodMutations } from "./useBrandPaymentMethodMutations";
import { usePaymentProviders } from "./usePaymentProviders";

export function BrandPaymentsPage() {
  const { t } = useTranslation("brands", { keyPrefix: "paymentMethod" });
  // No key prefix here, because the empty state's button takes its label from payoutDetails and
  // payoutMode, which lie outside paymentMethod.
  const { t: tBrands } = useTranslation("brands");
  const brand = useOpenBrand();
  const canManage = useMay("brand.manage");
  // Separate from brand.manage: the table needs it to offer the setup button, and a manager
  // without it gets a line of text in that place.
  const canResumeOnboarding = useMay("brand.paymentOnboarding");
  const methods = useQuery(paymentMethodsQuery(brand.id));
  // Picks the empty state's text and button. "bank" gives the bank message and a link to the
  // payout details, "vault" gives the vault message and a link to the banking events. Any other
  // value joins emptyMessage, for managers, with keptMessage, if there is a destination at all.
  // The vault link is shown to readers too, the payout link to managers alone.
  const destination = useMoneyDestination(brand.id);
  // A reader who is denied the list loses the table but keeps the rest of the page. For a manager
  // the same denial stays in LoadState and shows as a failed load.
  const isHidden = !canManage && isAccessDeniedError(methods.error);
  const providers = usePaymentProviders(brand.id, methods.data);
  // The first and last are started from a row and draw their own dialog, so both dialog elements
  // must stay in the page below. The rename mutation is handed whole to its dialog.
  const { setDefaultMutation, renameMutation, archiveMutation } = useBrandPaymentMethodMutations(brand.id);
  // Can turn true before the methods have loaded, because the move notice's button isn't disabled
  // meanwhile as the header's is. The dialog therefore also waits for methods.data.
  const [isAdding, setAdding] = useState(false);
  // The method as it was when its row was clicked; undefined keeps the dialog closed.
  const [renamed, setRenamed] = useState<BrandPaymentMethod>();

  // While providers.isLeaving is true, both the header's button and the table's setup buttons show
  // as loading.
  return (
    <DashboardSectionShell
      title={t("pageTitle")}
      subtitle={t("methodsTable.intro")}
      actions={
        canManage && (
          <Button
            startIcon={<Icon name="plus" />}
            disabled={!methods.data}
            isLoading={providers.isLeaving}
            onClick={() => setAdding(true)}
          >
            {t("addPaymentMethod")}
          </Button>
        )
      }
    >
      <StripeAccountMoveNotice brandId={brand.id} canAddAccount={canManage} onAddAccount={() => setAdding(true)} />
      {!canManage && <Callout iconName="info">{t("readOnly")}</Callout>}
      {!isHidden && (
        <LoadState
          of={methods}
          failedTitle={t("methodsTable.loadFailed")}
          empty={
            <EmptyState
              iconName="payments"
              title={t("methodsTable.empty")}
              description={
                <>
                  {destination === "bank" || destination === "vault"
                    ? t(destination === "bank" ? "methodsTable.toBankMessage" : "methodsTable.toVaultMessage")
                    : sentences(
                        canManage && t("methodsTable.emptyMessage"),
                        destination && t("methodsTable.keptMessage"),
                      )}
                </>
              }
              actions={
                destination === "vault" ? (
                  <Button as={Link} to={`/brand/${brand.id}/banking/events`} variant="tertiary">
                    {t("methodsTable.openVault")}
                  </Button>
                ) : (
                  canManage && (
                    <Button as={Link} to={`/brand/${brand.id}/details#scroll-to-payout-details`} variant="tertiary">
                      {tBrands(destination === "bank" ? "payoutDetails.title" : "payoutMode.bank")}
                    </Button>
                  )
                )
              }
            />
          }
        >
          {(rows) => (
            <PaymentMethodsTable
              methods={rows}
              stripeConnectEnabled={!!brand.flagIsStripeConnectEnabled}
              canManage={canManage}
              canResumeOnboarding={canResumeOnboarding}
              isBusy={providers.isLeaving}
              handlers={{
                ...providers.handlers,
                onMakeDefault: setDefaultMutation.start,
                onRename: setRenamed,
                onArchive: archiveMutation.start,
              }}
            />
          )}
        </LoadState>
      )}
      <BrandAssistantSalesSection brandId={brand.id} canManage={canManage} />

      {isAdding && methods.data && (
        <AddPaymentMethodDialog
          providers={paymentProviderOptions(brand)}
          onAdd={providers.add}
          onClose={() => setAdding(false)}
        />
      )}
      {renamed && (
        <RenamePaymentMethodDialog
          brandId={brand.id}
          method={renamed}
          onRename={renameMutation}
          onClose={() => setRenamed(undefined)}
        />
      )}
      {providers.embedded && (
        <ConnectModal
          surface={providers.embedded.surface}
          brandId={brand.id}
          connectedAccountId={providers.embedded.accountId}
          onClose={() => {
            providers.closeEmbedded();
            // Runs on every close, finished or not, since the embedded screen may have changed the
            // account. Closing doesn't wait for it.
            void refreshBrand(brand.id);
          }}
        />
      )}
      {setDefaultMutation.dialog}
      {archiveMutation.dialog}
    </DashboardSectionShell>
  );
}
