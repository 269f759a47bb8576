/*
 * Draws a page of a website from what is handed in: theme tokens become CSS variables on the outer
 * element, and the header, the sections and the footer are placed inside it. Each block is matched
 * to its section type, whose renderer draws it. In the editor each section goes through
 * `editing.wrap`, and `children`, if given, take the place of the blocks. The free-form site
 * settings are read through one helper that turns anything unusable into an empty string.
 */
import type { CSSProperties } from "react";
import { callTo } from "@/kit/phone/call-to";
import type { SitePage } from "../sites/site-records";
import { sectionTypeOf } from "./section-types";
import { SITE_STYLES } from "./site-styles";
import { SiteLink } from "./section";
import type { SiteThemeTokens } from "./theme-tokens";
import type { SitePageViewProps } from "./view";

/**
 * The order here is the order of the links in the footer. A network that isn't listed is not
 * shown, even if the settings hold an address for it.
 */
const NETWORKS = ["instagram", "facebook", "tiktok", "x", "youtube", "spotify", "soundcloud", "linkedin"] as const;
const NETWORK_NAMES: Record<string, string> = {
  tiktok: "TikTok",
  x: "X",
  youtube: "YouTube",
  soundcloud: "SoundCloud",
};
/**
 * Names without an entry get a capital first letter: "facebook" becomes "Facebook". The `!` relies
 * on the name not being empty.
 */
const networkName = (network: string) => NETWORK_NAMES[network] ?? network[0]!.toUpperCase() + network.slice(1);

/**
 * "Inter" gives `"Inter Variable", "Inter", system-ui, sans-serif`, so the variable font is tried
 * first. The quotes keep family names with spaces in one piece.
 */
const fontOf = (family: string) => `"${family} Variable", "${family}", system-ui, sans-serif`;

/**
 * A palette entry called `accent` becomes `--ksw-accent`, so renaming a palette key also renames
 * its variable. The cast is needed because `CSSProperties` doesn't know custom properties.
 */
const toStyle = ({ palette, typography, radii }: SiteThemeTokens) =>
  ({
    ...Object.fromEntries(Object.entries(palette).map(([name, colour]) => [`--ksw-${name}`, colour])),
    "--ksw-heading-font": fontOf(typography.heading),
    "--ksw-body-font": fontOf(typography.body),
    "--ksw-button-radius": `${radii.button}px`,
    "--ksw-card-radius": `${radii.card}px`,
  }) as CSSProperties;

/**
 * Takes an unknown value, since the settings have no fixed shape. A missing map, null, a missing
 * key or a value that isn't a string all give "", which callers treat as nothing to show. The
 * check on `map` itself is there because `typeof null` is "object".
 */
const textAt = (map: unknown, key: string): string => {
  const value = typeof map === "object" && map ? (map as Record<string, unknown>)[key] : undefined;
  return typeof value === "string" ? value.trim() : "";
};

/**
 * A page of a website, as the editor's canvas and the published site show it. It needs nothing of the dashboard: what
 * it shows is handed in, and its own styles follow the width that it is given.
 */
export function SitePageView(props: SitePageViewProps) {
  const { page, blocks, tokens, editing, children } = props;
  // Decides whether the page needs a hidden heading. An enabled hero or `children` count as
  // bringing their own, while a hero that is switched off doesn't.
  const hasTitle = !!children || blocks.some(({ blockType, isEnabled }) => isEnabled && blockType === "hero");
  return (
    <div className={`ksw ksw-buttons-${tokens.buttons.style}`} style={toStyle(tokens)} lang={props.locale}>
      <style>{SITE_STYLES}</style>
      <Header {...props} />
      <main>
        {page && !hasTitle && <h1 className="ksw-hidden">{page.title}</h1>}
        {children ??
          blocks.map((block, index) => {
            // Undefined for a block type that isn't known. `section` is then undefined too, and
            // the published page shows nothing in its place.
            const type = sectionTypeOf(block.blockType);
            const section = type && (
              <section key={block.id} id={`section-${block.id}`} className={`ksw-section ksw-is-${block.blockType}`}>
                <type.Renderer block={block} view={props} fields={type.fields} />
              </section>
            );
            // Comes before the check on `isEnabled`, so the editor also gets blocks that are
            // switched off, and those without a known type, and can still offer them for editing.
            if (editing) return editing.wrap(block, section, index);
            return block.isEnabled && section;
          })}
        {!children && !page && <h1 className="ksw-section ksw-missing">{props.t("sections.pageNotFound")}</h1>}
      </main>
      <Footer {...props} />
    </div>
  );
}

function Header(props: SitePageViewProps) {
  const { site, pages, page, links, locale, t } = props;
  // The menu itself appears only from two such pages on, since a single entry would lead nowhere
  // new.
  const shown = pages.filter(({ showInNav, status }) => showInNav && status !== "draft");
  // If `homePageId` is missing or matches no page, the first page of type "home" is taken. The
  // search covers all pages and not just `shown`, as the home page may be left out of the menu.
  const home = pages.find(({ id }) => id === site.homePageId) ?? pages.find(({ pageType }) => pageType === "home");
  // Gives undefined when there is no such page or no `links`, so `SiteLink` has to cope without an
  // address.
  const hrefOf = (each: SitePage | undefined) => each && links?.toPage(each);
  // The choice of languages needs at least two. `|| undefined` leaves `aria-current` off the other
  // links instead of writing "false".
  return (
    <header className="ksw-header">
      <SiteLink view={props} href={hrefOf(home)} className="ksw-name">
        {site.name}
      </SiteLink>
      {shown.length > 1 && (
        <nav aria-label={t("sections.menu")}>
          {shown.map((each) => (
            <span key={each.id} className={each.id === page?.id ? "ksw-current" : undefined}>
              <SiteLink view={props} href={hrefOf(each)}>
                {each.navLabel || each.title}
              </SiteLink>
            </span>
          ))}
        </nav>
      )}
      {links?.languages && links.languages.length > 1 && (
        <nav aria-label={t("sections.language")} className="ksw-languages">
          {links.languages.map(({ locale: each, name, href }) => (
            <a key={each} href={href} lang={each} hrefLang={each} aria-current={each === locale || undefined}>
              {name}
            </a>
          ))}
        </nav>
      )}
    </header>
  );
}

function Footer(props: SitePageViewProps) {
  const { settings } = props.site;
  // Each of the three is "" when it or the whole contact is missing, and its line is then left out
  // below.
  const [email, phone, address] = ["email", "phone", "address"].map((key) => textAt(settings.contact, key));
  // Only networks with an address in the settings get a link. The last line disappears only if
  // `remove_branding` is exactly true: a string "true" or a 1 leaves it in place.
  return (
    <footer className="ksw-footer">
      <p className="ksw-lines">{textAt(settings, "footer_text")}</p>
      <address>
        {address && <span className="ksw-lines">{address}</span>}
        {email && (
          <SiteLink view={props} href={`mailto:${email}`}>
            {email}
          </SiteLink>
        )}
        {phone && (
          <SiteLink view={props} href={callTo(phone)}>
            {phone}
          </SiteLink>
        )}
      </address>
      <p className="ksw-networks">
        {NETWORKS.filter((network) => textAt(settings.social, network)).map((network) => (
          <SiteLink key={network} view={props} href={textAt(settings.social, network)}>
            {networkName(network)}
          </SiteLink>
        ))}
      </p>
      {settings.remove_branding !== true && <p className="ksw-quiet">{props.t("sections.poweredBy")}</p>}
    </footer>
  );
}
