/*
 * Edits the look and the voice of reward emails, for a brand or for an event. Both sections work
 * alike: `isOwn` says whether this scope has a setting of its own, and it lives just in the draft.
 * When it is on, the remaining fields are saved together as one value; when it is off, null is
 * saved and the inherited setting applies. The look also has a preview that follows the draft as
 * it is edited.
 */
import { useTranslation } from "react-i18next";
import { UploadField } from "@/kernel/form/upload-fields";
import { FieldRow } from "@/kit/form/Field";
import { ColorField, RadioField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import type { PrizeScope } from "../prize-scope";
import { BUILT_IN_LOOK, BUILT_IN_VOICE, type EmailVoices, type RewardsEmailLook } from "./reward-settings";
import { RewardsSection } from "./RewardsSection";

const TONES = ["friendly", "playful", "formal"];

interface Placed {
  scope: PrizeScope;
  anchor: string;
}

interface EmailLookProps extends Placed {
  own: RewardsEmailLook | null;
  /**
   * What applies to this scope at present, whether its own or inherited; null if there is none.
   */
  inForce: RewardsEmailLook | null;
  /**
   * The name that signs the preview while the sign-off name is blank.
   */
  fallbackName: string;
}

export function EmailLookSection({ own, inForce, fallbackName, ...section }: EmailLookProps) {
  const { t } = useTranslation("prizes", { keyPrefix: "rewardsPage.emailLook" });
  // With an own look, `inForce` is not used, because it may be that same look: a brand passes one
  // value for both. Switching `isOwn` off then previews the built-in look instead of the one being
  // given up.
  const inherited = (!own && inForce) || BUILT_IN_LOOK;
  // Without an own look the draft starts from the inherited one, so switching `isOwn` on begins
  // with the colours already in use. `isOwn` is taken out before saving, as it is no part of the
  // stored look.
  return (
    <RewardsSection
      {...section}
      title={t("title")}
      saved={{ isOwn: !!own, ...(own ?? inherited) }}
      toAttributes={({ isOwn, ...look }) => ({ rewardsEmailBranding: isOwn ? look : null })}
    >
      {({ values }) => (
        <FieldRow>
          <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
            <ToggleField
              name="isOwn"
              label={t(`own.${section.scope.type}`)}
              hint={t(`ownHint.${section.scope.type}`)}
            />
            {values.isOwn && (
              <>
                <UploadField name="logoUrl" label={t("logo")} filetype="image" />
                <ColorField name="accentColour" label={t("accentColour")} required />
                <ColorField name="backgroundColour" label={t("backgroundColour")} required />
                <ColorField name="textColour" label={t("textColour")} required />
                <TextField name="signOffName" label={t("signOffName")} placeholder={fallbackName} maxLength={60} />
              </>
            )}
          </div>
          <RewardsEmailPreview look={values.isOwn ? values : inherited} fallbackName={fallbackName} />
        </FieldRow>
      )}
    </RewardsSection>
  );
}

/**
 * Draws from the look it is handed, so unsaved edits show at once. The button's text takes the
 * background colour, which means that similar accent and background colours make it hard to read
 * here too.
 */
function RewardsEmailPreview({ look, fallbackName }: { look: RewardsEmailLook; fallbackName: string }) {
  const { t } = useTranslation("prizes", { keyPrefix: "rewardsPage.emailLook" });
  const { logoUrl, accentColour, backgroundColour, textColour, signOffName } = look;
  // A sign-off of just spaces counts as blank and gives way to `fallbackName`. The logo is skipped
  // while its URL is empty.
  return (
    <figure className="tw:flex tw:min-w-0 tw:flex-col tw:gap-1.5">
      <figcaption className="tw:text-sm tw:font-medium">{t("previewTitle")}</figcaption>
      <div
        style={{ backgroundColor: backgroundColour, color: textColour }}
        className="tw:flex tw:flex-col tw:items-start tw:gap-3 tw:rounded-card tw:border tw:border-line tw:p-5"
      >
        {logoUrl && <img src={logoUrl} alt="" className="tw:max-h-12 tw:max-w-40 tw:object-contain" />}
        <p style={{ color: accentColour }} className="tw:text-lg tw:font-semibold">
          {t("previewHeading")}
        </p>
        <p>{t("previewBody")}</p>
        <span
          style={{ backgroundColor: accentColour, color: backgroundColour }}
          className="tw:rounded-control tw:px-4 tw:py-2 tw:font-medium"
        >
          {t("previewButton")}
        </span>
        <p className="tw:wrap-anywhere">{t("previewSignOff", { name: signOffName.trim() || fallbackName })}</p>
      </div>
    </figure>
  );
}

export function EmailVoiceSection({ voices: { own, inForce }, ...section }: Placed & { voices: EmailVoices }) {
  const { t } = useTranslation("prizes", { keyPrefix: "rewardsPage.emailVoice" });
  // The first of own, inherited and built-in that exists fills the draft, so the fields have
  // values even before this scope has a voice.
  const voice = own ?? inForce ?? BUILT_IN_VOICE;
  const tones = TONES.map((value) => ({
    value,
    label: t(`tones.${value}.name`),
    description: t(`tones.${value}.example`),
  }));
  // Taken from the saved voice and not from the draft, so the hint keeps naming the present tone
  // while another is being picked. A tone without a translation shows its raw value.
  const tone = t(`tones.${voice.tone}.name`, { defaultValue: voice.tone });
  // Turning `isOwn` off sends null for the whole voice, even if tone or greeting were edited
  // before.
  return (
    <RewardsSection
      {...section}
      title={t("title")}
      saved={{ isOwn: !!own, ...voice }}
      toAttributes={({ isOwn, ...draft }) => ({ rewardsEmailVoice: isOwn ? draft : null })}
    >
      <ToggleField name="isOwn" label={t(`own.${section.scope.type}`)} hint={t("inForce", { tone })}>
        <RadioField name="tone" label={t("tone")} options={tones} />
        <FieldRow>
          <TextField name="greeting" label={t("greeting")} placeholder={t("greetingPlaceholder")} maxLength={40} />
          <TextField name="signOff" label={t("signOff")} placeholder={t("signOffPlaceholder")} maxLength={80} />
        </FieldRow>
      </ToggleField>
    </RewardsSection>
  );
}
