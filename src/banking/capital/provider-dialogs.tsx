/*
 * Offers two dialogs, one that creates a capital provider and one that creates a destination under
 * a provider. They share the name and reference fields and the rules for them. A draft holds the
 * text as typed and is tidied only when it is written, while the checks judge the tidied form.
 * Writing goes through `useBankingWrite`, which is told which cached list to refresh and passes
 * the new record on to `onCreated`.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";
import { BankCountryField } from "../BankCountryField";
import { CurrencyField } from "../money/CurrencySelect";
import { useBankingWrite } from "../useBankingWrite";
import { isLongEnough } from "./capital-fields";
import { REFERENCE, type CapitalProvider, type CapitalProviderDestination } from "./capital-records";
import { capitalProviderKeys, CapitalProviderService } from "./provider-service";

const LONGEST_PROVIDER_NAME = 150;

/**
 * Gives the form that is sent: ` ab1 ` becomes `AB1`. `isReference` tests that same form, so lower
 * case and stray spaces at the ends are no reason to turn a reference down.
 */
const toReference = (typed: string) => typed.trim().toUpperCase();
const isReference = (typed: string) => REFERENCE.test(toReference(typed));
/**
 * The upper limit is inclusive and counted after trimming: with 150, a name of 150 characters
 * passes and one of 151 does not. Left out, there is no upper limit.
 */
const isName = (typed: string, most = Infinity) => isLongEnough(typed, 3) && typed.trim().length <= most;

/**
 * `Made` is the record the dialog creates. Apart from the two callbacks and a dialog's own props,
 * these are passed on whole to `useBankingWrite`.
 */
interface Props<Made> {
  brandId: string;
  /** The toast, and the words for a failure. */
  success: string;
  failure: string;
  onCreated: (made: Made) => void;
  onClose: () => void;
}

/**
 * The name is tested twice to choose the right message. With a limit of 150, a name of 160
 * characters fails the first test but passes the second, which has no limit, so it is too long; a
 * name that fails both is too short. A check that returns false has nothing to report.
 */
function NameAndReference({ longestName }: { longestName?: number }) {
  const { t } = useTranslation("banking", { keyPrefix: "capitalProviderAccounts" });
  return (
    <>
      <TextField
        name="displayName"
        label={t("displayName")}
        required
        isFirst
        check={(typed) =>
          !isName(typed, longestName) && (isName(typed) ? t("nameLong", { most: longestName }) : t("nameShort"))
        }
      />
      <TextField
        name="reference"
        label={t("reference")}
        hint={t("referenceHint")}
        required
        check={(typed) => !isReference(typed) && t("referenceInvalid")}
      />
    </>
  );
}

/**
 * Serves as the starting values and, through `typeof`, as the type of the draft, so its keys must
 * match the `name` of each field in the form.
 */
const NEW_PROVIDER = { displayName: "", reference: "", legalName: "" };

export function NewProviderDialog({ onCreated, onClose, ...options }: Props<CapitalProvider>) {
  const { t } = useTranslation("banking");
  const create = useBankingWrite({
    ...options,
    creates: "capital_provider",
    // The name and the legal name are trimmed here and not while typing. A legal name of only
    // spaces becomes undefined, so it is not sent as a blank text.
    write: (draft: typeof NEW_PROVIDER, { requestId }) =>
      CapitalProviderService.create({
        request_id: requestId,
        provider_reference: toReference(draft.reference),
        display_name: draft.displayName.trim(),
        legal_name: draft.legalName.trim() || undefined,
      }),
    refreshes: { queryKey: capitalProviderKeys.list(options.brandId) },
    onSuccess: (provider) => onCreated(provider),
  });
  // The button applies the same tests and the same limit as the fields, so it opens exactly when
  // neither shows an error. The legal name is optional and plays no part.
  return (
    <FormDialog
      title={t("capitalProviderAccounts.newProvider")}
      initialValues={NEW_PROVIDER}
      submitLabel={t("common.buttonCreate")}
      cancelLabel={t("common.buttonBack")}
      isSubmitDisabled={(draft) => !isReference(draft.reference) || !isName(draft.displayName, LONGEST_PROVIDER_NAME)}
      onSubmit={create}
      onClose={onClose}
    >
      <NameAndReference longestName={LONGEST_PROVIDER_NAME} />
      <TextField name="legalName" label={t("capitalProviderAccounts.legalName")} />
    </FormDialog>
  );
}

type DestinationProps = Props<CapitalProviderDestination> & {
  providerId: number;
  /** The only one that will do. */
  currency?: string;
};

export function NewDestinationDialog({ providerId, currency, onCreated, onClose, ...options }: DestinationProps) {
  const { t } = useTranslation("banking");
  // A currency given by the caller is filled in here and its field is disabled below, so the user
  // cannot pick another.
  const initialValues = { displayName: "", reference: "", country: "", currency: currency ?? "" };
  // The label is cut at 30 characters. The fixed part takes 20, which leaves room for an id of ten
  // digits: provider 42 gives `capital_destination_42`.
  const create = useBankingWrite({
    ...options,
    creates: `capital_destination_${providerId}`.slice(0, 30),
    write: (draft: typeof initialValues, { requestId }) =>
      CapitalProviderService.createDestination(providerId, {
        request_id: requestId,
        destination_reference: toReference(draft.reference),
        display_name: draft.displayName.trim(),
        bank_country_code: draft.country,
        account_currency: draft.currency,
      }),
    refreshes: { queryKey: capitalProviderKeys.destinationRoot(options.brandId, providerId) },
    onSuccess: (destination) => onCreated(destination),
  });
  // The name has no upper limit here, in step with `NameAndReference` being given no
  // `longestName`. A limit must be added in both places, or the button and the message under the
  // field would disagree.
  return (
    <FormDialog
      title={t("capitalProviderAccounts.newDestination")}
      initialValues={initialValues}
      submitLabel={t("common.buttonCreate")}
      cancelLabel={t("common.buttonBack")}
      isSubmitDisabled={(draft) =>
        !(isReference(draft.reference) && isName(draft.displayName) && draft.country && draft.currency)
      }
      onSubmit={create}
      onClose={onClose}
    >
      <NameAndReference />
      <FieldRow>
        <BankCountryField name="country" label={t("capitalProviderAccounts.bankCountry")} required />
        <CurrencyField name="currency" required disabled={!!currency} />
      </FieldRow>
    </FormDialog>
  );
}
