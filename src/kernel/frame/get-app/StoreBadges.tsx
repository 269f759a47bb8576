/*
 * Draws a link for each store in a fixed list, opening in a new tab. Without a platform the filter
 * lets both stores through; "ios" leaves only the first, "android" only the second.
 */
import { Play, Smartphone } from "lucide-react";
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import { storeUrlFor, type AppPlatform } from "./app-offer";

/**
 * The order here is the order on the screen. The const assertion keeps platforms and text keys as
 * literal types, where plain strings would lose the link to the known values.
 */
const stores = [
  { platform: "ios", textKey: "appStore", Drawing: Smartphone },
  { platform: "android", textKey: "googlePlay", Drawing: Play },
] as const;

/** Links to the phone app in the platform's store, or in both. */
export function StoreBadges({ platform, className }: { platform?: AppPlatform; className?: string }) {
  const { t } = useTranslation("getTheApp");
  return (
    <div className={cn("tw:flex tw:flex-wrap tw:gap-2", className)}>
      {stores
        .filter((store) => !platform || store.platform === platform)
        .map(({ platform: own, textKey, Drawing }) => (
          <a
            key={own}
            href={storeUrlFor(own)}
            target="_blank"
            rel="noreferrer"
            className="tw:flex tw:h-9 tw:items-center tw:gap-2 tw:rounded-control tw:bg-ink tw:px-3 tw:text-sm tw:font-medium tw:whitespace-nowrap tw:text-white tw:hover:bg-black"
          >
            <Drawing aria-hidden size={16} />
            {t(textKey)}
          </a>
        ))}
    </div>
  );
}
