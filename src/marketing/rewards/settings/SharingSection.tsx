/*
 * Edits how an event's rewards are shared: the message, the apps offered and the drawn share
 * cards. All of it is one draft of type `Sharing`, which the nested pickers reach through
 * `useForm`, and it is saved with the event. Null has a meaning of its own in that draft: for the
 * channels it stands for every app, and for the card cap it stands for the standard cap. The
 * channel and card parts appear just when the settings offer them.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { CheckboxGroupField, NumberField, RadioField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { Callout } from "@/kit/status/Callout";
import type { PrizeScope } from "../prize-scope";
import type { RewardShareSettings } from "./reward-settings";
import { RewardsSection } from "./RewardsSection";
import { sharingOf, sharingToAttributes, type Sharing } from "./sharing";
import { styleName, styleOptions } from "./style-options";

/**
 * Limits the field and is also the maximum named in its counter, so the two agree.
 */
const LONGEST_MESSAGE = 280;
const HIGHEST_CAP = 5000;

export function SharingSection({
  settings,
  ...section
}: {
  settings: RewardShareSettings;
  scope: PrizeScope;
  anchor: string;
}) {
  const { t } = useTranslation("prizes", { keyPrefix: "rewardsPage" });
  // The error's key has to match the field name "cards.aiCap" to reach that field. A cap of 5000
  // passes and 5001 is refused; missing cards or a null cap count as 0 here and pass.
  return (
    <RewardsSection
      {...section}
      isOfEvent
      title={t("sharing.title")}
      saved={sharingOf(settings)}
      validate={({ cards }) => ({
        "cards.aiCap": (cards?.aiCap ?? 0) > HIGHEST_CAP && t("shareCards.capHint", { max: HIGHEST_CAP }),
      })}
      toAttributes={sharingToAttributes}
    >
      {({ values }) => (
        <>
          <TextAreaField
            name="message"
            label={t("sharing.messageLabel")}
            hint={t("sharing.messageCount", { count: values.message.length, max: LONGEST_MESSAGE })}
            placeholder={t("sharing.messagePlaceholder")}
            maxLength={LONGEST_MESSAGE}
            autoResize
            autoResizeMaxRows={8}
          />
          <p className="tw:text-sm tw:text-ink-soft">{t("sharing.messageHint")}</p>
          {settings.availableShareChannels.length > 0 && (
            <CollapsibleSection title={t("sharing.channels.title")} defaultOpen={!!values.channels}>
              <ShareChannelsPicker settings={settings} />
            </CollapsibleSection>
          )}
          {settings.shareCards && values.cards && (
            <CollapsibleSection title={t("shareCards.title")} defaultOpen={values.cards.aiEnabled}>
              <ShareCardsSettings settings={settings.shareCards} />
            </CollapsibleSection>
          )}
        </>
      )}
    </RewardsSection>
  );
}

function ShareChannelsPicker({ settings }: { settings: RewardShareSettings }) {
  const { t } = useTranslation("prizes", { keyPrefix: "rewardsPage.sharing.channels" });
  const { values, patch } = useForm<Sharing>();
  // A channel without a translated name shows its key, so a new channel stays usable. For one that
  // is `mobileOnly`, the name is wrapped in a text that says so.
  const options = settings.availableShareChannels.map(({ key, mobileOnly }) => {
    const name = t(`names.${key}`, { defaultValue: key });
    return { value: key, label: mobileOnly ? t("phoneOnly", { name }) : name };
  });
  // An empty list is not the same as null: null keeps the switch on and hides the checkboxes,
  // while an empty list keeps them visible and explains that just copying the link remains.
  // Turning the switch off puts the stored `shareChannels` in the draft, and turning it on
  // discards the selection.
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <SwitchField
        label={t("everyApp")}
        description={t("everyAppHint")}
        checked={!values.channels}
        onChange={(_, isOn) => patch({ channels: isOn ? null : settings.shareChannels })}
      />
      {values.channels && <CheckboxGroupField name="channels" options={options} />}
      {values.channels?.length === 0 && <Callout iconName="info">{t("copyLinkOnly")}</Callout>}
    </div>
  );
}

/**
 * Rendered just while the draft has cards, which the check on `hasCap` below depends on.
 */
function ShareCardsSettings({ settings }: { settings: NonNullable<RewardShareSettings["shareCards"]> }) {
  const { t } = useTranslation("prizes", { keyPrefix: "rewardsPage.shareCards" });
  const { t: say } = useTranslation();
  const { values, set } = useForm<Sharing>();
  // Compares with null and not for truth, because a cap of 0 is a cap the user has set. Missing
  // cards would count as having one.
  const hasCap = values.cards?.aiCap !== null;
  // The brand's default look can be named just while the event has no style of its own, as
  // `settings.style` is then the inherited one. With an own style the label stays general.
  const brandDefault = settings.ownStyle
    ? t("useBrandDefault")
    : t("useBrandDefaultNamed", { name: styleName(settings.style, say) });
  // Warnings show while drawing is switched on in the draft, before it is saved, and an unknown
  // code gets the generic text. Without a cap, the standard one appears as placeholder and in the
  // hint. The button sets null instead of copying that number, so the event keeps following the
  // standard cap.
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <ToggleField name="cards.aiEnabled" label={t("drawLabel")} hint={t("drawHint")} />
      {values.cards?.aiEnabled &&
        settings.warnings.map((code) => (
          <Callout key={code} role="alert" iconName="warning">
            {t(`warnings.${code}`, { defaultValue: t("warnings.generic") })}
          </Callout>
        ))}
      <RadioField
        name="cards.ownStyle"
        label={t("lookLabel")}
        options={styleOptions(brandDefault, settings.availableStyles, say)}
      />
      <NumberField
        name="cards.aiCap"
        className="tw:max-w-64"
        label={t("capLabel")}
        hint={hasCap ? t("capHint", { max: HIGHEST_CAP }) : t("capDefaultHint", { count: settings.defaultCap })}
        placeholder={String(settings.defaultCap)}
        max={HIGHEST_CAP}
      />
      {hasCap && (
        <Button variant="tertiary" fitContent onClick={() => set("cards.aiCap", null)}>
          {t("useStandardCap")}
        </Button>
      )}
      <p className="tw:text-sm tw:text-ink-soft">{t("drawnSoFar", { count: settings.drawnThisEvent })}</p>
    </div>
  );
}
