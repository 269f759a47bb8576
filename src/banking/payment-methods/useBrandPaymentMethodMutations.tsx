/*
 * Prepares three writes to a brand's payment methods: making one the default, renaming one and
 * archiving one. Each hands `useBrandWrite` the service call, what to refresh and the text for
 * success. Those with a `confirm` also show the method's card in the question, so that the user
 * sees which one is meant.
 */
import { useTranslation } from "react-i18next";
import { BrandPaymentMethodService, paymentMethodsPath, type BrandPaymentMethod } from "./payment-method-service";
import { PaymentMethodCard } from "./PaymentMethodCard";
import { useBrandWrite } from "../requests/useBrandWrite";

/** The screen places the `dialog` of the two that ask first. */
export function useBrandPaymentMethodMutations(brandId: string) {
  const { t } = useTranslation("brands", { keyPrefix: "paymentMethod.methodsTable" });
  const refreshes = { path: paymentMethodsPath(brandId) };
  const about = (text: string, method: BrandPaymentMethod) => (
    <>
      {text}
      <PaymentMethodCard method={method} showConnectedBy={false} className="tw:mt-3" />
    </>
  );

  const setDefaultMutation = useBrandWrite({
    brandId,
    write: ({ id }: BrandPaymentMethod, attempt) => BrandPaymentMethodService.setDefault(brandId, id, attempt),
    confirm: (method) => ({
      title: t("makeDefaultTitle"),
      message: about(t("makeDefaultConfirm"), method),
      confirmLabel: t("makeDefault"),
    }),
    refreshes,
    success: t("madeDefault"),
  });
  // Runs without a question. The nickname is trimmed just before it is sent, so one of nothing but
  // spaces goes out as an empty text.
  const renameMutation = useBrandWrite({
    brandId,
    write: ({ methodId, nickname }: { methodId: string; nickname: string }, attempt) =>
      BrandPaymentMethodService.rename(brandId, methodId, nickname.trim(), attempt),
    refreshes,
    success: t("renamed"),
  });
  // Refreshes by `brandId`, where the other two name the path of the list of methods.
  const archiveMutation = useBrandWrite({
    brandId,
    write: ({ id }: BrandPaymentMethod, attempt) => BrandPaymentMethodService.archive(brandId, id, attempt),
    confirm: (method) => ({
      title: t("archiveTitle"),
      message: about(t("archiveConfirm"), method),
      confirmLabel: t("archive"),
      tone: "danger",
    }),
    refreshes: { brandId },
    success: t("archived"),
  });
  return { setDefaultMutation, renameMutation, archiveMutation };
}
