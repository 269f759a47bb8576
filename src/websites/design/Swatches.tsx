import { PALETTE_KEYS, type SiteThemeTokens } from "../page/theme-tokens";

/** The colours of a look. */
export const Swatches = ({ of: { palette } }: { of: SiteThemeTokens }) => (
  <span aria-hidden className="tw:flex tw:shrink-0 tw:overflow-hidden tw:rounded-tag tw:border tw:border-line-strong">
    {PALETTE_KEYS.map((key) => (
      <span key={key} style={{ background: palette[key] }} className="tw:h-5 tw:w-4" />
    ))}
  </span>
);
