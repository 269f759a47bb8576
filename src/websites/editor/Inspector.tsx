/*
 * Lays out a titled side panel: a header with the title and a close button, then a body for
 * whatever the caller passes. The panel keeps no state, so opening and closing rest with the
 * caller through onClose. On a small editor it is laid over its positioned ancestor; otherwise it
 * is a column of 340px that does not shrink.
 */
import type { ReactNode, Ref } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";

interface InspectorProps {
  title: string;
  /** It then covers the whole editor. */
  isSmall: boolean;
  /** Takes tools that would otherwise stand on the canvas. */
  toolsRef?: Ref<HTMLElement>;
  onClose: () => void;
  children: ReactNode;
}

/** Beside the canvas, what belongs to the chosen section or to the open page. */
export function Inspector({ title, isSmall, toolsRef, onClose, children }: InspectorProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.shell" });
  // The header keeps its height and the body scrolls, so the close button stays in reach however
  // long the children are. The tools slot is rendered empty, for the holder of toolsRef to fill.
  return (
    <aside
      aria-label={title}
      className={cn(
        "tw:flex tw:min-h-0 tw:flex-col tw:bg-surface",
        isSmall ? "tw:absolute tw:inset-0 tw:z-3" : "tw:w-[340px] tw:shrink-0 tw:border-l tw:border-line",
      )}
    >
      <header className="tw:flex tw:h-12 tw:shrink-0 tw:items-center tw:justify-between tw:border-b tw:border-line tw:pr-2 tw:pl-4">
        <h2 className="tw:min-w-0 tw:grow tw:truncate tw:text-base tw:font-semibold">{title}</h2>
        {toolsRef && <div ref={toolsRef as Ref<HTMLDivElement>} className="tw:shrink-0" />}
        <Button
          variant="ghost"
          size="icon"
          aria-label={t("closePanel")}
          onClick={onClose}
          startIcon={<Icon name="cross" size={18} />}
        />
      </header>
      <div className="tw:flex tw:min-h-0 tw:grow tw:flex-col tw:overflow-y-auto tw:overscroll-contain tw:p-4 tw:[&>form]:grow">
        {children}
      </div>
    </aside>
  );
}
