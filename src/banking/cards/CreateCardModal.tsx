/*
 * Issues one card for the open brand from a form dialog. The form starts from the shared defaults
 * of useNewCard, is edited by the main fields, the card controls and the extra options, and passes
 * validateCreateCard before the banking write posts it. The extra options have no props and work
 * on the same form values through the form context. A missing cardholder can be created from
 * inside the dialog, and the new id then lands in the card form. A successful write closes the
 * dialog.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { FormDialog } from "@/kernel/form/FormDialog";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { SelectField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { Callout } from "@/kit/status/Callout";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { vaultCardCreateWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { bankingPath } from "../requests/banking-reads";
import { CARD_PURPOSES, cardPurposeLabel } from "./provider-labels";
import { UnclearRequestNotice } from "../requests/UnclearRequestNotice";
import { useBankingWrite } from "../useBankingWrite";
import { MAX_CARD_NAME } from "./card";
import { buildCardCreateRequest, createCardValues, DEFAULT_SUB_TYPES, type CreateCardValues } from "./card-requests";
import { validateCardControls } from "./controls/card-controls";
import { controlMessages } from "./controls/CardControlsEditor";
import { NewCardControls } from "./controls/NewCardControls";
import { cardholderOption, isBusinessOrDelegateCardholder } from "./holders/cardholder";
import { CreateCardholderModal } from "./holders/cardholder-forms";
import { useNewCard } from "./useNewCard";

/**
 * Takes no props: values and set come from the enclosing form, so it must be rendered inside the
 * FormDialog. The hint names the current created_by, so it follows what is typed into the
 * requester field.
 */
function MoreOptions() {
  const { t } = useTranslation(["banking", "vaultPayments"]);
  const { values, set } = useForm<CreateCardValues>();
  // Each code becomes both the submitted value and the end of the label's translation key. For
  // example, choices("VISA") gives one option with the value VISA and the label found under
  // createCard.choices.VISA, so a new code needs a translation there.
  const choices = (...codes: string[]) => codes.map((value) => ({ value, label: t(`createCard.choices.${value}`) }));
  // Choosing a program type also overwrites program_sub_type, which has no field in this panel.
  // Without that, a change from CREDIT to DEBIT would leave the sub type of the previous choice in
  // the form. A type with no entry in DEFAULT_SUB_TYPES clears it. The activate toggle is rendered
  // only while the form factor is PHYSICAL.
  return (
    <DisclosurePanel title={t("vaultPayments:cards.create.moreOptions")}>
      <div className="tw:flex tw:flex-col tw:gap-4">
        <p className="tw:text-sm tw:text-ink-soft">
          {t("vaultPayments:cards.create.moreOptionsHint", { name: values.created_by })}
        </p>
        <FieldRow>
          <SelectField name="form_factor" label={t("createCard.formFactor")} options={choices("VIRTUAL", "PHYSICAL")} />
          <TextField
            name="created_by"
            label={t("createCard.requester")}
            required={t("createCard.validation.requesterRequired")}
          />
          <SelectField
            name="purpose"
            label={t("createCard.purposeLabel")}
            isClearable
            options={Object.keys(CARD_PURPOSES).map((value) => ({ value, label: cardPurposeLabel(value, t) }))}
          />
          <SelectField name="brand" label={t("createCard.network")} options={choices("VISA")} />
          <SelectField
            name="program_type"
            label={t("createCard.programType")}
            options={choices("CREDIT", "DEBIT", "PREPAID")}
            onChange={(type) => set("program_sub_type", DEFAULT_SUB_TYPES[type] ?? "")}
          />
          <SelectField
            name="program_purpose"
            label={t("createCard.programPurpose")}
            options={choices("COMMERCIAL", "CONSUMER")}
          />
        </FieldRow>
        <ToggleField name="is_personalized" label={t("createCard.personalised")} />
        {values.form_factor === "PHYSICAL" && (
          <ToggleField name="activate_on_issue" label={t("createCard.activateOnIssue")} />
        )}
        <TextAreaField name="note" label={t("createCard.note")} maxLength={200} />
      </div>
    </DisclosurePanel>
  );
}

export function CreateCardModal({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation(["banking", "vaultPayments"]);
  const { brandId, currencies, cardholders, shared } = useNewCard();
  // The cardholder dialog is rendered within the card form's children, so its onCreated callback
  // can use that form's set to choose the new holder at once. What was already entered for the
  // card stays in place meanwhile.
  const [isAddingHolder, setAddingHolder] = useState(false);
  // CardsPage leaves its own walkthrough enabled while this modal is open, as that depends only on
  // the list data and the selected card. The skipIfActive option is for this overlap.
  useWalkthrough(vaultCardCreateWalkthrough, { skipIfActive: true });
  // The same object is the form's submit handler and the source of UnclearRequestNotice, so the
  // notice reports on the very write that this form sends.
  const create = useBankingWrite({
    brandId,
    creates: "card",
    // The request id comes from the attempt and is spread in last, so a field of that name from
    // buildCardCreateRequest could not replace it. The attempt is also handed to the client along
    // with the body.
    write: (values: CreateCardValues, attempt) =>
      apiClient.post(
        bankingPath(brandId, "cards"),
        { ...buildCardCreateRequest(values), request_id: attempt.requestId },
        attempt,
      ),
    // A name made only of spaces trims to nothing and becomes undefined, so the summary carries no
    // card name instead of a blank one. " Travel " is summarised as "Travel".
    summary: (values) => ({ kind: "createCard", cardName: values.nick_name.trim() || undefined }),
    success: t("createCard.toast.success"),
    failure: t("createCard.toast.error"),
    onSuccess: onClose,
  });

  // Returns messages keyed by field name; a rule that does not apply spreads false, which adds no
  // key. Together the last two rules mean that a physical card must be personalised and cannot go
  // to a business or delegate cardholder. With PHYSICAL and is_personalized off, the message sits
  // on is_personalized; once that is on, a delegate holder moves the message to cardholder_id. The
  // two never appear together, since they need opposite values of is_personalized.
  function validateCreateCard({ cardholder_id, form_factor, is_personalized, controls }: CreateCardValues) {
    // Finds nothing while the list is loading or no holder is chosen, so the type check then
    // receives undefined. The missing choice itself is reported by the field's own required
    // message.
    const holder = cardholders.data?.find(({ cardholderId }) => cardholderId === cardholder_id);
    const isNameless = isBusinessOrDelegateCardholder(holder?.type);
    return {
      ...controlMessages(validateCardControls(controls)),
      ...(is_personalized &&
        isNameless && { cardholder_id: t("createCard.validation.delegateCardholderPersonalized") }),
      ...(!is_personalized &&
        form_factor === "PHYSICAL" && { is_personalized: t("createCard.validation.physicalMustBePersonalized") }),
    };
  }

  // Submitting stays disabled while the cardholders are loading, after they failed to load without
  // data, and when the list is empty, because in all three cases data?.length is undefined or 0.
  // The retry panel and the button for creating a cardholder are the ways on from there.
  return (
    <FormDialog
      size="lg"
      title={t("createCard.modalTitle")}
      initialValues={createCardValues(shared)}
      validate={validateCreateCard}
      staysWhileSubmitting
      submitLabel={t("createCard.buttonSubmit")}
      isSubmitDisabled={!cardholders.data?.length}
      onSubmit={create}
      onClose={onClose}
    >
      {({ set }) => (
        <>
          <KeptInMemory hasDraft name="card" />
          <UnclearRequestNotice of={create} />
          {cardholders.isError && <RetryPanel title={t("errors.loadCardholders")} onRetry={cardholders.refetch} />}
          <Callout iconName="info">
            <span>
              <strong>{t("createCard.createCardholderPromptTitle")}</strong>{" "}
              {t("createCard.createCardholderPromptBody")}
            </span>
            <Button variant="tertiary" size="xs" onClick={() => setAddingHolder(true)}>
              {t("cardholders.buttonCreate")}
            </Button>
          </Callout>
          <FieldRow>
            <SelectField
              name="cardholder_id"
              label={t("cards.cardholder")}
              required={t("createCard.validation.cardholderRequired")}
              options={cardholders.data?.map(cardholderOption) ?? []}
              isLoading={cardholders.isPending}
              isDropdownSearchable
            />
            <TextField
              name="nick_name"
              label={t("vaultPayments:cards.nameLabel")}
              placeholder={t("vaultPayments:cards.namePlaceholder")}
              maxLength={MAX_CARD_NAME}
            />
          </FieldRow>
          <NewCardControls
            brandId={brandId}
            currencies={currencies}
            anchors={{ presets: "vault-card-create-presets", adjust: "vault-card-create-adjust" }}
          />
          <MoreOptions />
          {isAddingHolder && (
            <CreateCardholderModal
              onCreated={(holderId) => set("cardholder_id", holderId)}
              onClose={() => setAddingHolder(false)}
            />
          )}
        </>
      )}
    </FormDialog>
  );
}
