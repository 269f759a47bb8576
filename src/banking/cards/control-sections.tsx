/*
 * Shows a card's limits and its other authorization rules as two sections, each a summary that
 * opens into an editor. Both editors run the same form over a complete draft of the controls, and
 * an `owns` test tells that form which fields are its own. On save the card is read again, the
 * form's fields are laid over the fresh draft, and the whole set is sent. If those fields have
 * meanwhile become something else than was expected or wanted, nothing is sent: the form stays
 * open, shows how the card stands and measures the next try against that.
 */
import { useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { Form } from "@/kernel/form/Form";
import { changesOf } from "@/kernel/form/form-values";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { formatBankingMoney, parseBankingAmount, readMoney } from "../money/amounts";
import { bankingPath } from "../requests/banking-reads";
import { CardAnswer, cardLimitsQuery, cardPath, isCardOpen } from "./card";
import { CardSection, EditorButtons } from "./CardSection";
import {
  controlsFromApi,
  controlsToApi,
  INTERVALS,
  LIMIT_FIELDS,
  validateCardControls,
} from "./controls/card-controls";
import type { CardControlsDraft } from "./controls/card-controls";
import { CardControlsEditor, CardLimitFields, CashLimitField, controlMessages } from "./controls/CardControlsEditor";
import { CardControlsSummary } from "./controls/CardControlsSummary";
import { updateCard, useUpdateCard, type OpenCard } from "./useUpdateCard";

export interface SectionProps extends OpenCard {
  editable: boolean;
  currencies: string[];
}

/**
 * The baseline, the fresh read before a save and the summaries all come from here, so their drafts
 * can be compared with each other. With no currencies on offer, USD is passed along.
 */
const draftOf = ({ card, currencies }: SectionProps) =>
  controlsFromApi(card.authorizationControls, currencies[0] ?? "USD");
/**
 * `limits` is the name of an error about the amounts as a group. Without it in this list, the
 * limits form would filter that error out.
 */
const isOfLimits = (name: string) => ["currency", "limits", ...LIMIT_FIELDS].includes(name);

interface FormProps {
  of: SectionProps;
  /** Whether a field of the controls is this form's. The others are saved as the bank then has them. */
  owns: (name: string, edited: CardControlsDraft) => boolean;
  texts: { save: string; saved: string };
  /** How the card stands, for a conflict. */
  current: ReactNode;
  onClose: () => void;
  children: ReactNode;
}

function ControlsForm({ of, owns, texts, current, onClose, children }: FormProps) {
  const { t } = useTranslation(["vaultCards", "vaultPayments"]);
  // Taken once, when the form opens. If it followed the props, a refetch would move the baseline
  // and a change made elsewhere would no longer be noticed.
  const [first] = useState(() => draftOf(of));
  // The card's draft from the last conflict, which replaces `first` as the baseline. Say a limit
  // was 100 on opening, the user types 150 and the bank now has 120: that is a conflict.
  // Afterwards 120 is the baseline, so saving 150 again goes through unless the card has changed
  // once more.
  const [theirs, setTheirs] = useState<CardControlsDraft>();
  // The cash limit is typed anew where it isn't edited as it stands.
  const [initialValues] = useState({ controls: owns("cashMonthly", first) ? first : { ...first, cashMonthly: "" } });
  // Cuts a draft or a set of errors down to the form's own entries. The edited draft is needed for
  // this because the currency chosen in it decides whether the cash limit belongs to the limits
  // form.
  const ownPartOf =
    (edited: CardControlsDraft) =>
    <Of extends object>(all: Of) =>
      Object.fromEntries(Object.entries(all).filter(([name]) => owns(name, edited))) as Partial<Of>;

  const save = useUpdateCard(of, {
    // An update replaces all of the controls, and they have no version: so they are read again just before it.
    async write(edited: CardControlsDraft, attempt) {
      const { card } = readAnswer(
        CardAnswer,
        await apiClient.get(bankingPath(of.brandId, cardPath(of.card.cardId)), attempt),
      );
      const now = draftOf({ ...of, card });
      const ownOf = ownPartOf(edited);
      const controls = controlsToApi({ ...now, ...ownOf(edited) }, card.authorizationControls);
      // Compares only the form's own fields, so a change to the others is no conflict. As text,
      // the comparison depends on key order, which is why both sides must be drafts built by
      // `controlsFromApi`; the edited values are converted to the API's form and back for that
      // reason.
      const standsAs = (draft: CardControlsDraft) => JSON.stringify(ownOf(now)) === JSON.stringify(ownOf(draft));
      // After a lost answer the card may already be as wanted.
      if (!standsAs(theirs ?? first) && !standsAs(controlsFromApi(controls, now.currency))) return { conflict: now };
      // Also reached when the card already is as wanted: the same controls are sent once more and
      // the save ends normally.
      await updateCard(of, { authorization_controls: controls }, attempt);
      return {};
    },
    // After a conflict nothing was saved, so there is no text to announce.
    success: ({ conflict }) => (conflict ? undefined : texts.saved),
  });

  function validate({ controls }: { controls: CardControlsDraft }) {
    const ownOf = ownPartOf(controls);
    // The whole draft is checked, but errors in fields of the other form are dropped, as the user
    // couldn't correct them here.
    const errors = ownOf(validateCardControls({ ...draftOf(of), ...ownOf(controls) }));
    // An end date that had already passed when the form opened must not block changes to the other
    // rules. Only a newly entered one is refused.
    if (errors.activeTo === "controls.errors.endPassed" && controls.activeTo === first.activeTo) delete errors.activeTo;
    return {
      ...controlMessages(errors),
      ...(errors.limits && { "controls.limits": t("vaultPayments:cards.limits.errors.atLeastOne") }),
    };
  }

  return (
    <Form
      initialValues={initialValues}
      validate={validate}
      draftName={false}
      onSubmit={async ({ controls }, { keepEditing, form }) => {
        keepEditing();
        const { conflict } = await save(controls);
        if (!conflict) return onClose();
        // Setting the state doesn't change `theirs` within this call, so the patch below still
        // measures the user's changes against the baseline they were editing from.
        setTheirs(conflict);
        // What the user left alone follows the card, or saving again would undo it. Amounts stay with their currency.
        if (conflict.currency === controls.currency || !owns("currency", controls))
          form.patch({ controls: { ...conflict, ...changesOf(theirs ?? first, controls) } });
      }}
    >
      <KeptInMemory name={texts.save} />
      {children}
      {theirs && (
        <>
          <Callout role="alert" iconName="warning">
            <strong>{t("controls.conflict.title")}</strong>
            <p>{t("controls.conflict.body")}</p>
          </Callout>
          {current}
        </>
      )}
      <EditorButtons saveLabel={texts.save} onCancel={onClose} />
    </Form>
  );
}

/** The limits share one currency, so another one would change what may be taken out in cash. */
function NewCashLimit({ card }: { card: CardControlsDraft }) {
  const { controls } = useForm<{ controls: CardControlsDraft }>().values;
  // With a card in USD that has a cash limit, choosing EUR brings up this required field, and
  // going back to USD hides it again.
  return controls.currency !== card.currency && card.cashAllowed && card.cashMonthly && <CashLimitField required />;
}

export function CardLimitsEditor(props: SectionProps) {
  const { t } = useTranslation(["vaultPayments", "vaultCards"]);
  const draft = draftOf(props);
  const { currency } = draft;
  const usage = useQuery(cardLimitsQuery(props.brandId, props.card.cardId)).data;
  const isOpen = isCardOpen(props.card);
  const summary = (
    <DefinitionList>
      {LIMIT_FIELDS.map((name) => {
        const amount = parseBankingAmount(draft[name], currency);
        // Stays empty while the usage is loading or when it has no entry for this interval; the
        // limit itself is shown regardless.
        const left = readMoney(
          usage?.limits.find(({ interval }) => interval === INTERVALS[name])?.remaining,
          usage?.currency,
        );
        return (
          <DefinitionItem key={name} label={t(`vaultCards:controls.limits.${name}`)}>
            {amount ? formatBankingMoney({ amount, currency }) : t("cards.limits.none")}
            {left && isOpen && name !== "perPayment" && (
              <div className="tw:text-sm tw:text-ink-soft">
                {t("cards.limits.left", { amount: formatBankingMoney(left) })}
              </div>
            )}
          </DefinitionItem>
        );
      })}
    </DefinitionList>
  );
  // The cash limit joins this form only once the currency differs from the card's. Until then the
  // bank's own value is kept, and the blank one in the form is never sent.
  const owns = (name: string, edited: CardControlsDraft) =>
    isOfLimits(name) || (name === "cashMonthly" && edited.currency !== currency);
  const texts = { save: t("cards.limits.save"), saved: t("cards.toast.limitsSaved") };
  return (
    <CardSection
      title={t("cards.limits.title")}
      editLabel={props.editable && t("cards.limits.edit")}
      anchor="vault-card-controls-limits"
      editor={(close) => (
        <ControlsForm of={props} owns={owns} texts={texts} current={summary} onClose={close}>
          <CardLimitFields currencies={props.currencies} />
          <NewCashLimit card={draft} />
        </ControlsForm>
      )}
    >
      {summary}
    </CardSection>
  );
}

/**
 * Owns whatever the limits form doesn't claim by name, including the cash limit in the card's
 * present currency.
 */
export function CardRulesEditor(props: SectionProps) {
  const { t } = useTranslation("vaultCards", { keyPrefix: "controls" });
  const summary = <CardControlsSummary draft={draftOf(props)} />;
  const texts = { save: t("save"), saved: t("toast.saved") };
  return (
    <CardSection
      title={t("rulesTitle")}
      editLabel={props.editable && t("edit")}
      anchor="vault-card-controls-rules"
      editor={(close) => (
        <ControlsForm of={props} owns={(name) => !isOfLimits(name)} texts={texts} current={summary} onClose={close}>
          <CardControlsEditor />
        </ControlsForm>
      )}
    >
      {summary}
    </CardSection>
  );
}
