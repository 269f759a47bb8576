/*
 * Holds the two forms of the payments page: one starts a new payment method, the other renames an
 * existing one. Both collect and check values and hand them to the caller's promise-returning
 * callback, and do no writing of their own. The add form changes with the chosen provider, while
 * the rename form is tied to one listed method and keeps a draft for it.
 */
import { useTranslation } from "react-i18next";
import { asListed } from "@/kernel/form/as-listed";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useAppSelector } from "@/kernel/store/store";
import { RadioField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { isValidEmail } from "@/kit/values/email-address";
import { paymentMethodsQuery, type BrandPaymentMethod } from "./payment-method-service";
import { PROVIDERS, type ProviderChoice } from "./method-choices";
import { paymentMethodDisplayName } from "./method-readings";

export interface NewPaymentMethod {
  /**
   * Empty when no provider is offered; submitting is disabled in that case.
   */
  provider: ProviderChoice | "";
  nickname: string;
  /** Where Xendit sends its invitation. */
  email: string;
}

interface AddProps {
  providers: ProviderChoice[];
  onAdd: (method: NewPaymentMethod) => Promise<unknown>;
  onClose: () => void;
}

/**
 * The email starts as the signed-in user's and its field is drawn for Xendit alone. The value is
 * among the form's initial values for every provider, so the caller has to go by `provider` to
 * know whether it matters.
 */
export function AddPaymentMethodDialog({ providers, onAdd, onClose }: AddProps) {
  const { t } = useTranslation("brands", { keyPrefix: "paymentMethod.addModal" });
  const email = useAppSelector(({ auth }) => auth.user?.email ?? "");
  return (
    <FormDialog<NewPaymentMethod>
      title={t("title")}
      size="sm"
      initialValues={{ provider: providers[0] ?? "", nickname: "", email }}
      submitLabel={t("continue")}
      isSubmitDisabled={!providers.length}
      onSubmit={onAdd}
      onClose={onClose}
    >
      {({ values }) =>
        providers.length ? (
          <>
            <RadioField
              name="provider"
              label={t("providerLabel")}
              options={providers.map((value) => ({ value, label: t(PROVIDERS[value]) }))}
            />
            {values.provider === "xendit" && (
              <TextField
                name="email"
                type="email"
                label={t("xenditEmail")}
                hint={t("xenditEmailHint")}
                required
                check={(typed) => !isValidEmail(typed.trim()) && t("invalidEmail")}
              />
            )}
            <TextField name="nickname" label={t("nameLabel")} placeholder={t("namePlaceholder")} />
          </>
        ) : (
          <Callout>{t("noProviders")}</Callout>
        )
      }
    </FormDialog>
  );
}

/**
 * Starts from the displayed name, not the stored one: a Stripe method without a nickname has
 * "Stripe" in the field. The same function reads the listed record for `now`, so both sides are
 * compared in one shape.
 */
const valuesOf = (method: BrandPaymentMethod) => ({
  methodId: method.id,
  nickname: paymentMethodDisplayName(method),
});

interface RenameProps {
  brandId: string;
  method: BrandPaymentMethod;
  onRename: (change: { methodId: string; nickname: string }) => Promise<unknown>;
  onClose: () => void;
}

/**
 * The draft's place contains the method's id, so a half-typed name for one method doesn't turn up
 * in another's dialog. A name of nothing but spaces keeps submitting disabled; the trimming there
 * serves that test and doesn't change the value.
 */
export function RenamePaymentMethodDialog({ brandId, method, onRename, onClose }: RenameProps) {
  const { t } = useTranslation("brands", { keyPrefix: "paymentMethod" });
  return (
    <FormDialog
      title={t("methodsTable.rename")}
      size="sm"
      draftPlace={`payment-method/${method.id}`}
      initialValues={valuesOf(method)}
      now={asListed(paymentMethodsQuery(brandId), method, valuesOf)}
      isSubmitDisabled={({ nickname }) => !nickname.trim()}
      onSubmit={onRename}
      onClose={onClose}
    >
      <TextField
        name="nickname"
        label={t("addModal.nameLabel")}
        placeholder={t("addModal.namePlaceholder")}
        required
        isFirst
      />
    </FormDialog>
  );
}
