/*
 * Shows the supported languages in a native select and passes the chosen code to onChoose. The
 * selected entry follows i18n.language, not the click, so with a handler that leaves that language
 * alone the menu keeps showing the old one.
 */
import { ChevronDown, Globe } from "lucide-react";
import { useTranslation } from "react-i18next";
import { changeLanguage } from "@/i18n/config";
import { SUPPORTED_LANGUAGES } from "@/i18n/languages";
import { cn } from "@/kit/cn";

interface AuthLanguageSelectProps {
  className?: string;
  /** Without it, the dashboard speaks and remembers the chosen language. */
  onChoose?: (language: string) => void;
}

/** The browser's own menu: the kit's would be a tenth of the first page. */
export function AuthLanguageSelect({ className, onChoose = changeLanguage }: AuthLanguageSelectProps) {
  const { t, i18n } = useTranslation();
  // The icons lie over the select, so they let clicks through; otherwise a click on the globe or
  // the arrow wouldn't open the menu.
  const icon = "tw:pointer-events-none tw:absolute tw:top-2";
  return (
    <div className={cn("tw:relative tw:text-sm tw:text-ink-soft tw:hover:text-ink", className)}>
      <Globe aria-hidden size={16} className={cn(icon, "tw:left-2.5")} />
      <select
        aria-label={t("language")}
        value={i18n.language}
        onChange={(event) => void onChoose(event.target.value)}
        className="tw:field-sizing-content tw:h-8 tw:cursor-pointer tw:appearance-none tw:rounded-control tw:px-8 tw:hover:bg-surface"
      >
        {SUPPORTED_LANGUAGES.map(({ code, label }) => (
          <option key={code} value={code} lang={code}>
            {label}
          </option>
        ))}
      </select>
      <ChevronDown aria-hidden size={16} className={cn(icon, "tw:right-2.5")} />
    </div>
  );
}
