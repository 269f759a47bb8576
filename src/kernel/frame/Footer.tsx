import { useTranslation } from "react-i18next";
import { appConfig } from "../config";
import { getWhiteLabelConfig } from "./white-label";

/**
 * Read once as the module loads, so a tab left open over New Year keeps the old year until it is
 * reloaded.
 */
const YEAR = new Date().getFullYear();

/**
 * Each drawing is an SVG path on a grid of about 16 units; the viewBox below adds a margin of two
 * on every side.
 */
const networks = [
  {
    name: "Facebook",
    href: appConfig.FACEBOOK_URL,
    drawing: "M9 15V9h2l.4-2.5H9V5c0-.8.3-1.3 1.4-1.3h1.1V1.2A14 14 0 0 0 9.7 1C7.7 1 6.4 2.2 6.4 4.5v2H4.3V9h2.1v6z",
  },
  { name: "X", href: appConfig.X_URL, drawing: "M1.5 2h3.7l9.3 12h-3.7zM12.4 2H14L3.6 14H2z" },
];

export function Footer() {
  const { t } = useTranslation();
  // An empty text counts as none here, since the fallback to the translated line uses ||.
  const copyright = getWhiteLabelConfig()["*"]?.messages?.copyright;
  return (
    <footer className="page-grid tw:flex tw:items-center tw:gap-2 tw:border-t tw:border-line tw:py-3 tw:text-xs tw:text-ink-faint">
      <a
        href={appConfig.API_CONSUMER}
        className="tw:mr-auto tw:flex tw:items-center tw:gap-2.5 tw:rounded-tag tw:hover:text-ink"
      >
        <span className="tw:grid tw:h-6 tw:shrink-0 tw:place-items-center tw:rounded-full tw:bg-ink-disabled tw:px-2">
          <img
            loading="lazy"
            src="/resources/images/ks_white_logo_only.svg"
            alt={t("kestruneAlt")}
            className="tw:h-3.5"
          />
        </span>
        {copyright || t("footerCopyright", { year: YEAR })}
      </a>
      {networks.map(({ name, href, drawing }) => (
        <a
          key={name}
          href={href}
          target="_blank"
          rel="noreferrer"
          aria-label={name}
          className="tw:grid tw:size-6 tw:shrink-0 tw:place-items-center tw:rounded-full tw:bg-ink-disabled tw:text-white tw:transition-colors tw:hover:bg-ink-soft"
        >
          <svg aria-hidden width={16} height={16} viewBox="-2 -2 20 20" fill="currentColor">
            <path d={drawing} />
          </svg>
        </a>
      ))}
    </footer>
  );
}
