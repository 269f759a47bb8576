/*
 * Shows how to put an embed on a website: general steps, notes for common website builders, and a
 * snippet to copy for each form of embed. The snippets come with the saved widget, so while one is
 * being created the cards ask the user to save first. The notes link to a plugin where the builder
 * has one and this host or the desktop app may offer it.
 */
import { useTranslation } from "react-i18next";
import { isDesktop } from "@/kernel/desktop";
import { UnpublishedNotice } from "@/kernel/events/UnpublishedNotice";
import { isKestruneHost } from "@/kernel/hosts";
import { Snippet } from "@/kit/actions/Snippet";
import { Card } from "@/kit/layout/Card";
import { NumberedSteps } from "@/kit/layout/NumberedSteps";
import { eventEmbedsBuilderWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { labelled } from "@/kit/values/labelled";
import { sentenceGap } from "@/kit/values/sentences";
import { EMBED_FORMS, type EmbedForm, type EmbedWidget } from "../embed-widgets";

/** The website builders that many use, with the pages of our own plugins for them. */
const BUILDERS = {
  Wordpress: "https://wordpress.org/plugins/kestrune-events/",
  Squarespace: undefined,
  Wix: "https://www.wix.com/app-market/kestrune-tickets",
  Webflow: "https://webflow.com/apps/detail/kestrune",
  Framer: "https://www.framer.com/marketplace/plugins/kestrune/",
};

export function EmbedInstallTab({ widget }: { widget?: EmbedWidget }) {
  const { t } = useTranslation("eventEmbeds", { keyPrefix: "install" });
  return (
    <>
      <UnpublishedNotice eventId={widget?.eventId} />
      <EmbedInstallSteps />
      {Object.entries(EMBED_FORMS).map(([form, key]) => {
        // Undefined while there is no saved widget. Object.entries widens the keys to string,
        // hence the cast back.
        const snippet = widget?.embedSnippets[form as EmbedForm];
        // Only the card of the "button" form carries the walkthrough's anchor, so that the tour
        // has a single place to point to.
        return (
          <Card
            key={form}
            title={t(`${key}Title`)}
            subtitle={t(`${key}Description`)}
            data-walkthrough={form === "button" ? eventEmbedsBuilderWalkthrough.anchors.snippet : undefined}
          >
            {snippet ? (
              <Snippet
                text={snippet}
                ariaLabel={labelled(t("copySnippet"), t(`${key}Title`))}
                tooltipText={t("copySnippet")}
                copiedTooltipText={t("snippetCopied")}
              />
            ) : (
              <p className="tw:text-ink-soft">{t("saveFirst")}</p>
            )}
          </Card>
        );
      })}
    </>
  );
}

/**
 * The caller passes no offerPlugins, so the default is worked out on each render: true on a host
 * that isKestruneHost accepts or in the desktop app.
 */
function EmbedInstallSteps({ offerPlugins = isKestruneHost() || isDesktop() }) {
  const { t } = useTranslation("eventEmbeds", { keyPrefix: "install" });
  // The names in BUILDERS are also parts of text keys. Wix gives "platformWixPlugin" with a link
  // when plugins are offered and "platformWix" otherwise, while Squarespace, having no plugin,
  // gets its plain note in both cases. Renaming an entry therefore needs its texts renamed too.
  return (
    <Card contentClassName="tw:flex tw:flex-col tw:gap-4">
      <NumberedSteps steps={[1, 2, 3].map((step) => ({ title: t(`step${step}Title`), body: t(`step${step}Body`) }))} />
      <section className="tw:border-t tw:border-line tw:pt-4">
        <h3 className="tw:mb-2 tw:font-medium">{t("platformNotesTitle")}</h3>
        <ul className="tw:flex tw:flex-col tw:gap-2 tw:text-ink-soft">
          {Object.entries(BUILDERS).map(([builder, plugin]) =>
            plugin && offerPlugins ? (
              <li key={builder}>
                {t(`platform${builder}Plugin`)}
                {sentenceGap()}
                <a
                  href={plugin}
                  target="_blank"
                  rel="noopener noreferrer"
                  className="tw:font-medium tw:whitespace-nowrap tw:text-accent tw:hover:underline"
                >
                  {t("getPlugin")}
                </a>
              </li>
            ) : (
              <li key={builder}>{t(`platform${builder}`)}</li>
            ),
          )}
        </ul>
      </section>
    </Card>
  );
}
