/*
 * Draws the consent sentence with its references to sections as links, and warns of those that
 * lead nowhere. It works from its props alone, so it can show the stored agreement as well as a
 * sentence still being typed.
 */
import { useTranslation } from "react-i18next";
import { Callout } from "@/kit/status/Callout";
import { comma } from "@/kit/values/sentences";
import { referencesIn, splitSentence, type Agreement } from "./agreement";

/** The sentence as it stands beside the checkout's checkbox. */
export function ConsentPreview({ mainLabel, htmlArray }: Agreement) {
  const { t } = useTranslation("events", { keyPrefix: "customTerms" });
  // The name has to equal the label exactly, including the case of its letters.
  const exists = (name: string) => htmlArray.some(({ label }) => label === name);
  // A name that is referred to twice is listed and counted once.
  const unknown = [...new Set(referencesIn(mainLabel))].filter((name) => !exists(name));
  const link = (name: string, place: number) => (
    <span
      key={place}
      title={t(exists(name) ? "linksTitleExists" : "linksTitleMissing", { name })}
      className={
        exists(name) ? "tw:text-[#7dd3fc] tw:underline" : "tw:text-[#fda4af] tw:underline tw:decoration-dashed"
      }
    >
      {name}
    </span>
  );
  // The split sentence alternates between text and references: parts 0 and 2 are plain text, part
  // 1 is a name to link.
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <div className="tw:flex tw:gap-3 tw:rounded-control tw:bg-ink tw:p-3 tw:text-sm tw:text-white">
        <span aria-hidden className="tw:mt-0.5 tw:size-4 tw:shrink-0 tw:rounded-sm tw:border" />
        <p className="tw:min-w-0 tw:wrap-anywhere">
          {mainLabel.trim() ? (
            splitSentence(mainLabel).map((part, place) => (place % 2 ? link(part, place) : part))
          ) : (
            <i>{t("previewEmptyHint")}</i>
          )}
        </p>
      </div>
      {unknown.length > 0 && (
        <Callout iconName="warning">
          {t("unknownRefsWarning", { count: unknown.length }).replace("⚠ ", "")} {unknown.join(comma())}
        </Callout>
      )}
    </div>
  );
}
