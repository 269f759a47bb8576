/*
 * Shows the agreements that the bank wants for a given subject and keeps the answers in one form
 * field. The manifest says which agreements there are, and the field holds a draft of the
 * acceptances. The field's check and the checkboxes both derive that draft with `consentDraftOf`,
 * so what is shown and what blocks the form agree.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { useField } from "@/kit/form/useForm";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { toSafeAddress } from "@/kit/values/web-address";
import {
  consentDraftOf,
  isConsentComplete,
  useConsentManifest,
  type ConsentDraft,
  type ConsentSubject,
} from "./consent";

const NOTE = "tw:text-sm tw:text-ink-soft";

/** The bank's agreements, as a field that holds a `ConsentDraft`. Its form can't be sent until they are accepted. */
export function ConsentChecklist({ name = "consent", ...subject }: ConsentSubject & { name?: string }) {
  const { t } = useTranslation("banking");
  const { isEnabled, manifest, loading, failed, retry } = useConsentManifest(subject);
  // The first text returned blocks the form. Loading and failure come before acceptance because
  // without a manifest nothing can be accepted. Where consent isn't enabled the check gives
  // `false`, and the form goes through.
  const field = useField<ConsentDraft | null | undefined>(name, (held) => {
    if (loading) return t("consent.loading");
    if (failed) return t("consent.unavailable");
    const isAccepted = !!manifest && isConsentComplete(consentDraftOf(manifest, held));
    return isEnabled && !isAccepted && t("consent.validationRequired");
  });
  // Nothing is drawn only once it is known that no consent is needed. Until then the field stays
  // visible, so that the user sees what holds the form back.
  if (!isEnabled && !loading && !failed) return null;

  const draft = manifest && consentDraftOf(manifest, field.value);
  // Called only from checkboxes drawn from the manifest, so `draft` is there. It replaces the
  // whole field value with new objects and leaves the held one unchanged.
  function accept(agreementId: string, accepted: boolean) {
    const acceptances = draft!.acceptances.map((each) =>
      each.agreement_id === agreementId ? { ...each, accepted } : each,
    );
    field.set({ ...draft!, acceptances });
  }

  // A failed load shows at once, without waiting for the field to report its own error, as the
  // retry button appears with it.
  const error = failed ? t("consent.unavailable") : field.error;
  return (
    <FormControl label={t("consent.title")} data-field-name={name} htmlFor={field.id} required error={error}>
      <fieldset
        id={field.id}
        aria-label={t("consent.title")}
        className="tw:flex tw:min-w-0 tw:flex-col tw:items-start tw:gap-3"
      >
        {loading && <p className={NOTE}>{t("common.loading")}</p>}
        {isEnabled && !subject.countryCode && <p className={NOTE}>{t("consent.chooseCountry")}</p>}
        {failed && (
          <Button variant="tertiary" onClick={retry}>
            {t("common.buttonRetry")}
          </Button>
        )}
        {manifest?.agreements.map(({ id, title, url, required }) => {
          // An agreement without a title goes by its id. If its address isn't accepted the link is
          // left out, but the checkbox or note stays.
          const [document, address] = [title || id, toSafeAddress(url)];
          return (
            <div key={id} className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2">
              {required ? (
                <TwCheckbox
                  label={t("consent.accept", { document })}
                  checked={!!draft?.acceptances.some((each) => each.agreement_id === id && each.accepted)}
                  onChange={({ target }) => accept(id, target.checked)}
                />
              ) : (
                <p className={NOTE}>{t("consent.forInformation", { document })}</p>
              )}
              {address && (
                <a
                  href={address}
                  target="_blank"
                  rel="noreferrer"
                  aria-label={t("consent.readLabel", { document })}
                  className="tw:text-sm tw:underline"
                >
                  {t("consent.read")}
                </a>
              )}
            </div>
          );
        })}
      </fieldset>
    </FormControl>
  );
}
