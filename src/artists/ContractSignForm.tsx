import { Form, SubmitButton } from "@/kernel/form/Form";
import { CheckboxField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useContractsLabels } from "./useContractsLabels";

export interface ContractSigning {
  signerName: string;
  /** Exactly what the signer has ticked, and in which language. */
  consent: { consent_text: string; consent_locale: string };
}

interface ContractSignFormProps {
  consentText: string;
  signLabel: string;
  defaultName?: string;
  /** Where a page has several contracts to sign. */
  nameFieldId?: string;
  onSign: (signing: ContractSigning) => Promise<unknown>;
}

/** Signs a contract: the signer agrees and types their name. */
export function ContractSignForm(props: ContractSignFormProps) {
  const { consentText, signLabel, defaultName = "", nameFieldId = "contract-signer-name", onSign } = props;
  const { t, locale } = useContractsLabels();
  return (
    <Form
      aria-label={signLabel}
      // A signature is never left lying about in the browser.
      draftName={false}
      initialValues={{ agrees: false, name: defaultName }}
      onSubmit={({ name }) =>
        onSign({ signerName: name.trim(), consent: { consent_text: consentText, consent_locale: locale } })
      }
    >
      {({ values }) => (
        <>
          <CheckboxField name="agrees" label={consentText} />
          <TextField
            name="name"
            id={nameFieldId}
            autoComplete="name"
            label={t("sign.nameLabel")}
            hint={t("sign.nameHint")}
          />
          <SubmitButton disabled={!values.agrees || values.name.trim().length < 2}>{signLabel}</SubmitButton>
        </>
      )}
    </Form>
  );
}
