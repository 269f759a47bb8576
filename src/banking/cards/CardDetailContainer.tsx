/*
 * Shows one card as a panel of sections, some of which open into a form of their own. The
 * container decides which card data to show and whether it may be edited, then passes the same
 * props to each section. The sections here save through `useUpdateCard` and close their form only
 * once that write has succeeded, so a failed one leaves the typed values in place.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { Form } from "@/kernel/form/Form";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { RecordPanel } from "@/kit/dialogs/RecordPanel";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { vaultCardControlsWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { BankingEventField } from "../events/BankingEventField";
import { cardPurposeLabel } from "./provider-labels";
import { cardCurrenciesOf, cardQuery, isCardOpen, maskCardNumber, MAX_CARD_NAME, type IssuedCard } from "./card";
import { CardSection, CardSections, EditorButtons } from "./CardSection";
import { CardStatusSection } from "./CardStatusSection";
import { CardLimitsEditor, CardRulesEditor, type SectionProps } from "./control-sections";
import { useCardholderName } from "./holders/cardholder";
import { LinkedEvent } from "./LinkedEvent";
import { updateCard, useUpdateCard } from "./useUpdateCard";

/**
 * Of all the facts listed here only the card's name can be changed; the form shows that field
 * alone.
 */
function FactsSection(props: SectionProps) {
  const { t } = useTranslation(["banking", "vaultPayments"]);
  const { brandId, card, editable } = props;
  const format = useFormat();
  // The card carries just the cardholder's id, so the name is looked up separately.
  const nameOf = useCardholderName(brandId);
  const rename = useUpdateCard(props, {
    // Spaces around the name are cut before sending: "  Fuel " is saved as "Fuel".
    write: (name: string, attempt) => updateCard(props, { nick_name: name.trim() }, attempt),
    success: t("vaultPayments:cards.toast.renamed"),
  });
  // `editLabel` turns `false` for a card that can't be edited, which removes both the button and
  // the way into the form. Any form factor other than `PHYSICAL` reads as virtual. A missing
  // requester shows a dash, while an empty purpose or note loses its row.
  return (
    <CardSection
      title={t("cardDetails.modalTitle")}
      editLabel={editable && t("vaultPayments:cards.rename")}
      editor={(close) => (
        <Form
          initialValues={{ name: card.nickName }}
          draftName={false}
          onSubmit={({ name }) => rename(name).then(close)}
        >
          <TextField
            name="name"
            label={t("vaultPayments:cards.nameLabel")}
            placeholder={t("vaultPayments:cards.namePlaceholder")}
            maxLength={MAX_CARD_NAME}
            required
            isFirst
          />
          <EditorButtons saveLabel={t("vaultPayments:cards.rename")} onCancel={close} />
        </Form>
      )}
    >
      <DefinitionList>
        <DefinitionItem label={t("vaultPayments:cards.number.title")}>{maskCardNumber(card.cardNumber)}</DefinitionItem>
        <DefinitionItem label={t("cards.cardholder")}>{nameOf(card.cardholderId)}</DefinitionItem>
        <DefinitionItem label={t("createCard.formFactor")}>
          {card.formFactor === "PHYSICAL" ? t("createCard.choices.PHYSICAL") : t("createCard.choices.VIRTUAL")}
        </DefinitionItem>
        <DefinitionItem label={t("createCard.requester")}>{card.createdBy || "—"}</DefinitionItem>
        <DefinitionItem label={t("common.labelCreatedAt")}>{format.day(card.createdAt)}</DefinitionItem>
        {card.purpose && (
          <DefinitionItem label={t("createCard.purposeLabel")}>{cardPurposeLabel(card.purpose, t)}</DefinitionItem>
        )}
        {card.note && <DefinitionItem label={t("createCard.note")}>{card.note}</DefinitionItem>}
      </DefinitionList>
    </CardSection>
  );
}

/**
 * Linking, changing and unlinking share one write and one form. Unlinking is a button beside the
 * submit button, not a submit.
 */
function EventSection(props: SectionProps) {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "cards" });
  const { brandId, card, editable } = props;
  // Decides the wording as well as the content: without an event the button offers to link one,
  // and there is no unlink button.
  const linked = card.metadata.ksEventId;
  const link = useUpdateCard(props, {
    // A string links that event and `null` removes the link. The key is sent in both cases.
    write: (eventId: string | null, attempt) => updateCard(props, { event_id: eventId }, attempt),
    success: t("toast.eventSaved"),
  });
  // Unlinking bypasses the form's own submit, so the form doesn't know it is busy; `isBusy` tells
  // the buttons and the leaving guard. Its empty rejection handler keeps the form open after a
  // failure and prevents an unhandled rejection, whereas a submit returns its promise to the form.
  return (
    <CardSection
      title={t("eventLabel")}
      editLabel={editable && (linked ? t("changeEvent") : t("linkEvent"))}
      anchor="vault-card-controls-event"
      editor={(close) => (
        <Form
          initialValues={{ eventId: linked }}
          draftName={false}
          onSubmit={({ eventId }) => link(eventId).then(close)}
        >
          <BankingEventField name="eventId" brandId={brandId} required />
          <EditorButtons saveLabel={t("saveEvent")} isBusy={link.isPending} onCancel={close}>
            {linked && (
              <Button
                variant="tertiary"
                className="tw:mr-auto"
                disabled={link.isPending}
                onClick={() => link(null).then(close, () => {})}
                data-confirms
              >
                {t("unlinkEvent")}
              </Button>
            )}
          </EditorButtons>
        </Form>
      )}
    >
      {linked ? <LinkedEvent brandId={brandId} eventId={linked} /> : t("noEvent")}
    </CardSection>
  );
}

interface Props {
  /**
   * The card is read by this id even when `row` is given.
   */
  cardId: string;
  /** Shown until the card itself has been read. */
  row?: IssuedCard;
  onClose: () => void;
}

export function CardDetailContainer({ cardId, row, onClose }: Props) {
  const { t } = useTranslation(["vaultPayments", "banking"]);
  const brand = useOpenBrand();
  const canControl = useMay("brand.moveMoney");
  const detail = useQuery(cardQuery(brand.id, cardId));
  // The card as read replaces the row as soon as it arrives. Without either, `card` is undefined
  // and the panel takes its general title.
  const card = detail.data?.card ?? row;
  // Needs the right to move money, a card to look at, and that card still being open. It is
  // `false` while nothing has loaded, and may change when the read replaces an outdated row.
  const editable = canControl && !!card && isCardOpen(card);
  // The currencies follow from the brand's country, not from the card.
  const shared = { brandId: brand.id, editable, currencies: cardCurrenciesOf(brand.country) };
  // Waits until the card can be edited, so those who may only look don't get it.
  useWalkthrough(vaultCardControlsWalkthrough, { enabled: editable, skipIfActive: true });
  // The query's state goes to `LoadState` with `data` replaced by `card`, so a row counts as
  // loaded data. The warning inside is for a read that failed while there is still a card to show,
  // whose values may then be out of date.
  return (
    <RecordPanel
      title={card ? card.nickName || t("cards.noName") : t("banking:cardDetails.modalTitle")}
      onClose={onClose}
    >
      <LoadState of={{ ...detail, data: card }} failedTitle={t("banking:errors.loadCardDetails")}>
        {(shown) => (
          <CardSections>
            {detail.isError && <Callout iconName="warning">{t("banking:errors.loadCardDetails")}</Callout>}
            <CardStatusSection brandId={brand.id} card={shown} canControl={canControl} editable={editable} />
            <FactsSection {...shared} card={shown} />
            <CardLimitsEditor {...shared} card={shown} />
            <CardRulesEditor {...shared} card={shown} />
            <EventSection {...shared} card={shown} />
          </CardSections>
        )}
      </LoadState>
    </RecordPanel>
  );
}
