import { useQueryClient } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { notifySuccess } from "@/kernel/store/notices";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { paymentMethodsQuery } from "../payment-method-service";
import { EmbeddedSurfaceFrame } from "./EmbeddedSurfaceFrame";
import { ConnectAccountManagement, ConnectAccountOnboarding, ConnectPayments, ConnectPayouts } from "./stripe-connect";
import type { ConnectSurface } from "./stripe-links";
import { useConnectedAccountSession } from "./useConnectedAccountSession";

/** The payouts component shows the balances too. */
const VIEWS = { manage: ConnectAccountManagement, finances: ConnectPayouts, payments: ConnectPayments };

interface ConnectModalProps {
  surface: ConnectSurface;
  brandId: string;
  /** Empty to onboard a new account. */
  connectedAccountId: string;
  onClose: () => void;
}

/** One of Stripe's screens for a connected account. Drawn only while it is open: its session ends with it. */
export function ConnectModal({ surface, brandId, connectedAccountId, onClose }: ConnectModalProps) {
  const { t } = useTranslation("brands", { keyPrefix: "paymentMethod.stripeEmbedded" });
  const client = useQueryClient();
  const { connectInstance, accountId, error } = useConnectedAccountSession(brandId, connectedAccountId);
  const View = surface === "onboarding" ? undefined : VIEWS[surface];
  const onboardingTitle = connectedAccountId ? "resumeTitle" : "connectTitle";

  /** Stripe reports an exit for an onboarding that was put off as well; only the method tells which it was. */
  async function leaveOnboarding() {
    const methods = await client.fetchQuery({ ...paymentMethodsQuery(brandId), staleTime: 0 }).catch(() => []);
    const isComplete = methods.some((method) => method.providerAccountRef === accountId && method.isEligible);
    if (isComplete) notifySuccess(t(connectedAccountId ? "updatedToast" : "connectedToast"));
    onClose();
  }

  return (
    <BaseModal
      isOpen
      size={surface === "finances" || surface === "payments" ? "xl" : "lg"}
      title={t(View ? `${surface}Title` : onboardingTitle)}
      shouldCloseOnOverlayClick={false}
      onClose={onClose}
    >
      <EmbeddedSurfaceFrame
        connectInstance={connectInstance}
        sessionError={error}
        errorTitle={t(`${surface}ErrorTitle`)}
      >
        {(callbacks) =>
          View ? (
            <View {...callbacks} />
          ) : (
            <ConnectAccountOnboarding {...callbacks} onExit={() => void leaveOnboarding()} />
          )
        }
      </EmbeddedSurfaceFrame>
    </BaseModal>
  );
}
