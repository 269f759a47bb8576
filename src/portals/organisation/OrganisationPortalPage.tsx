/*
 * Gives an outside organisation its page behind a link, without signing in. TokenPage reads the
 * link and handles the loading, failed, unknown and closed states; Portal then draws the header,
 * what is still needed and the sections. Which sections appear, and in which order, is the
 * server's choice: each key is looked up in organisationPortalSections, and the section found gets
 * its data and whether the portal is closed. The language follows the one stored for the link at
 * first, and the visitor's own choice after that.
 */
import { useEffect, useState } from "react";
import { useParams } from "react-router";
import { AuthLanguageSelect } from "@/auth/AuthLanguageSelect";
import { speakLanguage } from "@/i18n/config";
import { mapToSupportedLng } from "@/i18n/languages";
import { linkClient } from "@/kernel/api/api-client";
import { Card } from "@/kit/layout/Card";
import { PhoneCountryContext } from "@/kit/phone/phone-country";
import { useNow } from "@/kit/status/useNow";
import { parseUtc } from "@/kit/values/parse-utc";
import { Callout } from "@/kit/status/Callout";
import { StillNeededList } from "@/people/StillNeededList";
import { useOrganisationLabels } from "@/people/useOrganisationLabels";
import { OrganiserContact } from "../page/OrganiserContact";
import { OrganiserMark } from "../OrganiserMark";
import { PublicHeader } from "../PublicFrame";
import { TokenPage } from "../TokenPage";
import { organisationLinkPath, organisationLinkQuery, type OrganisationPage } from "./organisation-link";
import { organisationPortalSections } from "./sections";

/** An outside organisation names its people, and does what else the event team needs from it. */
export function OrganisationPortalPage() {
  const { t } = useOrganisationLabels();
  const { token = "" } = useParams();
  return (
    <TokenPage
      link={organisationLinkQuery(token)}
      keepsLastPage
      width={760}
      texts={{
        loading: t("page.loading"),
        failed: [t("errors.loadTitle"), t("page.loadError")],
        notFound: [t("page.notFoundTitle"), t("page.notFoundBody")],
        // Any state but "expired" gets the revoked title. The event may be missing here, in which
        // case its name is left blank, and the organiser's contact is shown so that the visitor
        // can ask for a new link.
        closed: ({ state, event, organiser }) => [
          t(state === "expired" ? "page.expiredTitle" : "page.revokedTitle"),
          <>
            {t("page.stoppedBody", { event: event?.name ?? "" })}
            <OrganiserContact organiser={organiser} />
          </>,
        ],
      }}
    >
      {(page) => <Portal token={token} page={page} />}
    </TokenPage>
  );
}

/**
 * A closed portal is still drawn in full, unlike a closed link: the sections get the closed flag
 * and decide for themselves what can still be done.
 */
function Portal({ token, page }: { token: string; page: OrganisationPage }) {
  const { t, dateTimeLabel, eventDateLabel } = useOrganisationLabels();
  const { organisation, organiser, event, locale, stillNeeded, sections, link } = page;
  const { closed, portalClosesAt } = organisation;
  // This also decides whether the closing line is drawn while the portal is open: an empty label
  // leaves the line out.
  const closesAt = dateTimeLabel(portalClosesAt);
  // The clock is read again every minute, so an open page notices that the closing time has
  // passed. That only picks the wording: whether the portal is closed is the server's word. If it
  // was closed on Monday with a closing time on Friday, the "undated" text is used until Friday,
  // as naming a day still to come as the closing would be wrong.
  const now = useNow(60_000);
  // An organisation may be archived before its time is over.
  const hasClosingPassed = !!portalClosesAt && parseUtc(portalClosesAt).getTime() <= now;

  // Once: what is chosen since needn't have reached the server yet.
  const [firstLocale] = useState(locale);
  // firstLocale never changes after the first drawing, so a later reading of the page that still
  // carries the old locale can't undo a language chosen in the meantime. Without a stored locale
  // the language stays as it is.
  useEffect(() => {
    if (firstLocale) void speakLanguage(mapToSupportedLng(firstLocale));
  }, [firstLocale]);

  // The page changes language at once and doesn't wait for the server, which is told so that the
  // next visit begins in it.
  function setLanguage(language: string): void {
    void speakLanguage(language);
    // The page speaks it already; the next visit just wouldn't.
    linkClient.put(`${organisationLinkPath(token)}/language`, { locale: language }).catch(() => {});
  }

  return (
    <>
      <div className="tw:flex tw:items-center tw:justify-between tw:gap-3">
        <OrganiserMark organiser={organiser} />
        <AuthLanguageSelect className="tw:ml-auto tw:shrink-0" onChoose={setLanguage} />
      </div>
      <PublicHeader
        organiser={null}
        title={t("page.title", { organisation: organisation.name, event: event.name })}
        facts={[eventDateLabel(event.date), event.venueName]}
      >
        <p>{t("page.intro")}</p>
        {closed ? (
          <Callout role="status">
            {t("page.closed", { date: closesAt, context: hasClosingPassed ? undefined : "undated" })}
          </Callout>
        ) : (
          closesAt && <p className="tw:text-sm tw:text-ink-soft">{t("page.closesOn", { date: closesAt })}</p>
        )}
      </PublicHeader>
      <Card title={t("page.stillNeeded")}>
        <StillNeededList items={stillNeeded} />
      </Card>
      <PhoneCountryContext value={event.country}>
        {sections.map(({ key, data }) => {
          // A key with no section in this app gives undefined and is passed over, so a server that
          // sends a newer kind of section doesn't break the page.
          const Section = organisationPortalSections[key];
          return Section && <Section key={key} token={token} data={data} closed={closed} />;
        })}
      </PhoneCountryContext>
      <footer className="tw:mt-auto tw:flex tw:flex-col tw:gap-1 tw:text-sm tw:text-ink-soft">
        <p className="tw:wrap-anywhere">{t("page.notYou", { name: organisation.contactName || organisation.name })}</p>
        <OrganiserContact organiser={organiser} />
        {link.expiresAt && <p>{t("page.linkExpires", { date: dateTimeLabel(link.expiresAt) })}</p>}
        <p>{t("page.privacy")}</p>
      </footer>
    </>
  );
}
