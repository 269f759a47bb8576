/*
 * Edits a draft's signer, email address and clauses in one form. `draftOf` turns a contract into
 * the form's values, both at the start and for a copy that the form hands back. Choosing a signer
 * also sets the email through `addressOf`, even while its field is hidden, so the address that is
 * saved follows the signer.
 */
import { parse } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { isValidEmail } from "@/kit/values/email-address";
import { Contract, type ContractContact } from "../contracts";
import { useContractsLabels } from "../useContractsLabels";
import { MissingDetails } from "./MissingDetails";
import type { ContractDraft } from "./useContractActions";
import { ClausesField } from "../ClausesField";

/**
 * The option for a signer who isn't among the contacts, so no contact may have this as an id.
 */
const NOBODY = "";

/** The contact who signs, who may only be known by their name. */
const signerIdOf = ({ signatoryContactId, signatoryName, contacts }: Contract): string =>
  signatoryContactId ?? contacts.find(({ name }) => name === signatoryName)?.id ?? NOBODY;

/**
 * `version` has no field below and goes back with the save as it came. A contract without a
 * document starts with no clauses.
 */
const draftOf = (contract: Contract): ContractDraft => ({
  signatoryContactId: signerIdOf(contract),
  email: contract.counterpartyEmail ?? "",
  clauses: (contract.document?.clauses ?? []).map(({ key, title, body }) => ({ key, title, body })),
  version: contract.version,
});

interface EditContractDialogProps {
  contract: Contract;
  /** The contract can't go out without an address. */
  needsEmail?: boolean;
  onSave: (draft: ContractDraft, submission: { saved: ContractDraft }) => Promise<unknown>;
  onClose: () => void;
}

/** A draft's signer and clauses. */
export function EditContractDialog({ contract, needsEmail, onSave, onClose }: EditContractDialogProps) {
  const { t } = useContractsLabels();
  // If the contract stops being a draft while this is open, the form stays with what was typed;
  // submitting is blocked and a notice appears below the clauses.
  const isDraft = contract.status === "draft";
  // `draftPlace` contains the contract's id, to keep one contract's unsaved edits apart from
  // another's. `valuesOf` gets untyped data, so `parse` must make it a `Contract` before `draftOf`
  // can read it.
  return (
    <FormDialog
      size="lg"
      title={t("drawer.edit")}
      draftPlace={`contract/${contract.id}`}
      initialValues={draftOf(contract)}
      valuesOf={(copy) => draftOf(parse(Contract, copy))}
      isSubmitDisabled={!isDraft}
      onSubmit={onSave}
      onClose={onClose}
    >
      {({ values, set }) => (
        <>
          <MissingDetails clauses={values.clauses} />
          <ContractSignerSelect
            contract={contract}
            chosenId={values.signatoryContactId}
            onChange={(id) => set("email", addressOf(contract, id))}
          />
          {!values.signatoryContactId && (
            <TextField
              name="email"
              type="email"
              label={t("drawer.email")}
              required={needsEmail}
              isFirst={needsEmail}
              check={(text) => !isValidEmail(text.trim()) && t("drawer.emailInvalid")}
            />
          )}
          <ClausesField />
          {!isDraft && <Callout iconName="warning">{t("drawer.notDraft")}</Callout>}
        </>
      )}
    </FormDialog>
  );
}

/** Nobody from the list has the address that was typed for them, and not that of whoever was to sign before. */
function addressOf(contract: Contract, signerId: string): string {
  // A listed contact brings their own address, which replaces a typed one.
  if (signerId !== NOBODY) return contract.contacts.find(({ id }) => id === signerId)?.email ?? "";
  // Back at nobody, the contract's address returns only if it wasn't a contact's. If contact c1
  // was saved as the signer, the stored address belongs with c1 and the field starts blank; if
  // nobody was, the address typed earlier comes back.
  return signerIdOf(contract) === NOBODY ? (contract.counterpartyEmail ?? "") : "";
}

interface ContractSignerSelectProps {
  contract: Contract;
  chosenId: string;
  onChange: (id: string) => void;
}

function ContractSignerSelect({ contract, chosenId, onChange }: ContractSignerSelectProps) {
  const { t } = useContractsLabels();
  const { counterpartyName: name, contacts } = contract;
  // `isMain` is split off because it only decides the wrapping text; the contact's other fields
  // fill the placeholders of the option.
  const labelOf = ({ isMain, ...contact }: ContractContact) => {
    const option = t(contact.role ? "drawer.contactOptionRole" : "drawer.contactOption", { ...contact });
    return isMain ? t("drawer.mainContact", { option }) : option;
  };
  // Undefined for `NOBODY`, and also for an id that is no longer among the contacts; the hint is
  // then the general one.
  const chosen = contacts.find(({ id }) => id === chosenId);
  return (
    <SelectField
      name="signatoryContactId"
      onChange={onChange}
      label={t("drawer.whoSigns")}
      hint={
        chosen
          ? t("drawer.signerChosen", { email: chosen.email, signatory: chosen.name, name })
          : t("drawer.whoSignsHint", { name })
      }
      options={[
        ...contacts.map((contact) => ({ value: contact.id, label: labelOf(contact) })),
        { value: NOBODY, label: t("drawer.someoneElse") },
      ]}
    />
  );
}
