/*
 * Lets a user edit the settings that concern a whole website and sends on just what has changed.
 * The stored site becomes form values together with its lock version; on submit these are compared
 * with the saved values, and the difference is saved under the version it is based on. Redirects
 * have a way of their own: the form's validation checks them as a list, a refusal by the server is
 * shown beside them, and the warnings that a save returns stay below them until the next submit.
 * Whether there are unsaved values or a running save is told upwards through callbacks.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus, ShownFailure } from "@/kernel/api/failures";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { isSame } from "@/kernel/form/form-values";
import { claimFailure } from "@/kernel/form/untold-failures";
import { SiteField } from "@/kernel/site-widgets/SiteField";
import { Button } from "@/kit/actions/Button";
import { SelectField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { isValidEmail } from "@/kit/values/email-address";
import { readWebAddress, toWebAddress } from "@/kit/values/web-address";
import { PictureField } from "../fields/PictureField";
import type { PanelProps } from "../editor/panels";
import { useIsAddressClosed } from "../sites/open-domains";
import { pagesQuery } from "../sites/site-queries";
import type { Site } from "../sites/site-records";
import { SubmitRow } from "../saving/SubmitRow";
import { TellUnsaved } from "@/kernel/form/TellUnsaved";
import { sentences } from "@/kit/values/sentences";
import { useSiteSettingsSave } from "../saving/useSiteSettingsSave";
import type { RedirectWarning } from "../sites/website-builder-service";
import { MOST_REDIRECTS, validateRedirects, type Redirect } from "./redirects";
import { AUTOPILOT_JOBS, NETWORKS } from "./site-settings-values";
import { readSiteSettingsValues, settingsChangesOf } from "./site-settings-values";

/**
 * The lock version travels inside the values, so the saved values that the submit handler gets
 * also tell which version the edits are based on.
 */
const toValues = (site: Site) => ({ ...readSiteSettingsValues(site), version: site.lockVersion });

interface SiteSettingsFormProps extends Omit<PanelProps, "goTo" | "place"> {
  /** Opens the section of the web addresses, where there is one. */
  onManageDomains?: () => void;
}

/** The settings that concern a whole website. */
export function SiteSettingsForm({ brandId, site, onUnsaved, onBusy, onManageDomains }: SiteSettingsFormProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "settings" });
  // A second translator, since the text for a closed address lies in the publishing checklist,
  // outside the "settings" prefix.
  const { t: publishing } = useTranslation("websiteBuilder", { keyPrefix: "publish.checklist" });
  const isClosed = useIsAddressClosed(brandId, site);
  const save = useSiteSettingsSave(brandId, site.id, { success: t("toasts.saved") });
  // These come from the answer to a save and not from the site's data, so they are gone once the
  // form is mounted anew, as when the panel changes its key.
  const [warnings, setWarnings] = useState<RedirectWarning[]>([]);
  const { platformName: platform, primaryUrl } = site;
  // May be missing. Then no link is shown, and the redirects are checked against the default
  // address of validateRedirects.
  const address = toWebAddress(primaryUrl);

  // The cleanup takes the busy mark back when the save ends, and also when the form goes away in
  // the middle of one. Without it the panel would go on counting this form as busy.
  useEffect(() => {
    if (!save.isPending) return undefined;
    onBusy(true);
    return () => onBusy(false);
  }, [save.isPending, onBusy]);

  // Turns the problems by row into messages by field name, the form in which the fields find them.
  // If the second row repeats an old address, the result has the one key "redirects.1.from";
  // without problems it is an empty object.
  function checkRedirects({ redirects }: { redirects: Redirect[] }) {
    // A default parameter steps in for undefined but not for null, hence the `?? undefined`.
    const problems = [...validateRedirects(redirects, address ?? undefined)].map(([place, problem]) => {
      // An incomplete row has exactly one empty side, as wholly blank rows are passed over, and
      // the message goes there: "/old" with a blank target is marked at "to". Of the other
      // problems "to" concerns the target, while "from" and "duplicate" concern the old address.
      const isFrom = problem === "incomplete" ? !redirects[place]!.from.trim() : problem !== "to";
      return [`redirects.${place}.${isFrom ? "from" : "to"}`, t(`redirects.errors.${problem}`)];
    });
    return Object.fromEntries(problems) as Record<string, string>;
  }

  return (
    <Form
      draftPlace={`site-settings/${site.id}`}
      initialValues={toValues(site)}
      validate={checkRedirects}
      onSubmit={async (values, { saved }) => {
        // Trimmed before it is compared: with "Hall" stored, typing "Hall " is no change of the
        // name.
        const name = values.name.trim();
        // The comparison is with the form's saved values and not with the current site, so what
        // others have changed meanwhile isn't taken for this user's change.
        const settings = settingsChangesOf(saved, values);
        // Publishing counts the version up too, and is nobody's change of the settings.
        const isUntouched = isSame({ ...toValues(site), version: null }, { ...saved, version: null });
        // Say the form's saved values are of version 3 and publishing has made it 4. If nothing
        // else differs, 4 is sent and no conflict arises. If somebody has changed a setting too, 3
        // is sent, so that the save can still be recognised as based on older settings.
        const version = isUntouched ? site.lockVersion : saved.version;
        // Cleared before the save, so that warnings of an earlier one don't stay beside the list
        // if this one fails.
        setWarnings([]);
        try {
          // Spreading `false` adds nothing, so an unchanged name is left out of the changes
          // altogether.
          const changes = { ...(name !== saved.name && { name }), settings };
          setWarnings(await save({ id: site.id, version, changes }));
        } catch (failure) {
          // A refusal is put down to the redirects only if this save changes them and the status
          // is 400 or 422. Everything else is thrown on as it is, including a failure without a
          // status, which counts as 0 here.
          if (!settings.redirects || ![400, 422].includes(failureStatus(failure) ?? 0)) throw failure;
          // Naming the field makes the form show the message at the list of redirects. The
          // failure's own message comes first, the general text is for when there is none.
          throw new ShownFailure(claimFailure(failure) ?? t("errors.saveFailed"), { field: "redirects" });
        }
      }}
    >
      {({ isDirty, values }) => (
        <>
          <TellUnsaved onUnsaved={onUnsaved} />
          <TextField name="name" label={t("name")} required />
          <div className="tw:flex tw:flex-col tw:items-start tw:gap-1">
            <h3 className="tw:text-sm tw:font-medium">{t("webAddress")}</h3>
            {address && (
              <a
                href={address}
                target="_blank"
                rel="noreferrer"
                className="tw:wrap-anywhere tw:text-accent tw:hover:underline"
              >
                {address.replace(/^https?:\/\/|\/$/g, "")}
              </a>
            )}
            <p className="tw:text-sm tw:text-ink-soft">
              {isClosed ? publishing("closedAddress.todo") : t("webAddressHint")}
            </p>
            {onManageDomains && (
              <Button variant="tertiary" size="sm" className="tw:mt-1" onClick={onManageDomains}>
                {t("manageWebAddresses")}
              </Button>
            )}
          </div>
          <PictureField
            name="faviconUrl"
            label={t("favicon")}
            hint={sentences(t("faviconHint"), !values.faviconUrl && t("noFavicon"))}
            brandId={brandId}
            siteId={site.id}
          />
          <TextAreaField name="footerText" label={t("footerText")} hint={t("footerTextHint")} />

          <Group title={t("contactTitle")}>
            <TextField
              name="contact.email"
              label={t("contact.email")}
              type="email"
              check={(text) => !isValidEmail(text.trim()) && t("errors.email")}
            />
            <TextField name="contact.phone" label={t("contact.phone")} type="tel" />
            <TextAreaField name="contact.address" label={t("contact.address")} rows={2} />
          </Group>
          <Group title={t("socialTitle")}>
            {NETWORKS.map((network) => (
              <SiteField
                key={network}
                name={`social.${network}`}
                label={t(`social.${network}`)}
                placeholder={t(`socialPlaceholder.${network}`)}
                check={(text) => !readWebAddress(text) && t("errors.address")}
              />
            ))}
          </Group>

          <Group title={t("moreTitle")}>
            <TextField
              name="notifyEmail"
              label={t("notifyEmail")}
              hint={t("notifyEmailHint")}
              type="email"
              check={(text) => !isValidEmail(text.trim()) && t("errors.email")}
            />
            <TextField
              name="gtmId"
              label={t("gtm")}
              hint={t("gtmHint")}
              placeholder="GTM-"
              autoCapitalize="characters"
              spellCheck={false}
              check={(text) => !/^GTM-[A-Z\d]+$/i.test(text.trim()) && t("errors.gtm")}
            />
            <Callout>{t("cookieBanner")}</Callout>
            <ToggleField
              name="removeBranding"
              label={platform ? t("removeBranding", { platform }) : t("removeBrandingUnnamed")}
              hint={platform ? t("removeBrandingHint", { platform }) : t("removeBrandingHintUnnamed")}
            />
          </Group>
          <Group title={t("autopilotTitle")} intro={t("autopilotIntro")}>
            {AUTOPILOT_JOBS.map((job) => (
              <ToggleField
                key={job}
                name={`autopilot.${job}`}
                label={t(`autopilot.${job}.label`)}
                hint={t(`autopilot.${job}.hint`)}
              />
            ))}
          </Group>

          <Group title={t("addressesTitle")}>
            <NotFoundPage brandId={brandId} siteId={site.id} chosen={values.notFoundPageId} />
            <Redirects count={values.redirects.length} />
            {warnings.length > 0 && <Overridden warnings={warnings} />}
          </Group>
          <SubmitRow>
            <SubmitButton disabled={!isDirty}>{t("save")}</SubmitButton>
          </SubmitRow>
        </>
      )}
    </Form>
  );
}

/**
 * The title is also the section's accessible name, by which assistive technology lists it as a
 * region.
 */
function Group({ title, intro, children }: { title: string; intro?: string; children: ReactNode }) {
  return (
    <section aria-label={title} className="tw:flex tw:flex-col tw:gap-4 tw:border-t tw:border-line tw:pt-4">
      <div>
        <h3 className="tw:text-base tw:font-semibold">{title}</h3>
        {intro && <p className="tw:mt-1 tw:text-sm tw:text-ink-soft">{intro}</p>}
      </div>
      {children}
    </section>
  );
}

/** The page that visitors see at an unknown address. */
function NotFoundPage({ brandId, siteId, chosen }: { brandId: string; siteId: string; chosen: string }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "settings.notFound" });
  const pages = useQuery(pagesQuery(brandId, siteId));
  const options = pages.data?.map(({ id, title }) => ({ value: id, label: title })) ?? [];
  // An empty choice means the standard page and counts as known. If "7" is chosen and the loaded
  // pages are "1" and "2", an extra option is added for "7", so that the field can still show the
  // choice. Before the pages have loaded the id isn't found either, which is why the options below
  // also ask for `pages.data`.
  const isKnown = !chosen || options.some(({ value }) => value === chosen);
  return (
    <SelectField
      name="notFoundPageId"
      label={t("label")}
      hint={t("hint")}
      isLoading={pages.isLoading}
      options={[
        { value: "", label: t("standard") },
        ...options,
        ...(isKnown || !pages.data ? [] : [{ value: chosen, label: t("unknownPage") }]),
      ]}
    />
  );
}

/**
 * The count is taken from the form's current values, so the texts for an empty and a full list
 * follow the rows as they are added and removed, before anything is saved.
 */
function Redirects({ count }: { count: number }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "settings.redirects" });
  return (
    <>
      <RowsField<Redirect>
        name="redirects"
        label={t("title")}
        hint={t("hint")}
        newRow={{ from: "", to: "" }}
        addLabel={t("add")}
        removeLabel={({ from }) => `${t("remove")} ${from}`.trim()}
        max={MOST_REDIRECTS}
      >
        {(at) => <RedirectRow at={at} />}
      </RowsField>
      {!count && <p className="tw:text-sm tw:text-ink-soft">{t("empty")}</p>}
      {count >= MOST_REDIRECTS && <p className="tw:text-sm tw:text-ink-soft">{t("full", { count: MOST_REDIRECTS })}</p>}
    </>
  );
}

/**
 * `at` is the row's path within the form values, such as "redirects.0". The two field names built
 * from it match the keys that checkRedirects returns, which is how a message reaches the right
 * field.
 */
function RedirectRow({ at }: { at: string }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "settings.redirects" });
  // Keeps touch keyboards from capitalising the addresses and browsers from marking them as
  // misspelt.
  const plain = { autoCapitalize: "none", spellCheck: false };
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <TextField {...plain} name={`${at}.from`} label={t("from")} placeholder={t("fromPlaceholder")} />
      <TextField {...plain} name={`${at}.to`} label={t("to")} placeholder={t("toPlaceholder")} />
    </div>
  );
}

/**
 * Tells of redirects that have no effect because a page of the website answers at the old address.
 * That address can serve as the key, since validateRedirects refuses a repeated one. The alert
 * role has the list read out when it appears after a save.
 */
function Overridden({ warnings }: { warnings: RedirectWarning[] }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "settings.redirects" });
  return (
    <Callout iconName="warning" role="alert">
      <p>{t("warningsTitle")}</p>
      <ul className="tw:pl-4">
        {warnings.map(({ from, page }) => (
          <li key={from}>{t("pageWins", { from, page })}</li>
        ))}
      </ul>
    </Callout>
  );
}
