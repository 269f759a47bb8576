/*
 * Lays out a centred icon, title, text and buttons for pages that have nothing else to show. The
 * text and the buttons get their wrappers only when given, so no empty gaps remain.
 */
import { use, type ReactNode } from "react";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { PageTitleContext } from "@/kit/layout/page-title";

interface PageNoticeProps {
  iconName: IconName;
  title: ReactNode;
  children?: ReactNode;
  actions?: ReactNode;
}

/** A message that takes the place of a whole page. */
export function PageNotice({ iconName, title, children, actions }: PageNoticeProps) {
  // The context holds a function that takes the title while this draws, and what it returns is
  // drawn in the section. Only a plain string is passed on; a title made of elements shows in the
  // heading alone.
  const nameDocument = use(PageTitleContext);
  return (
    <section
      data-page-notice
      className="tw:flex tw:min-h-[60vh] tw:flex-col tw:items-center tw:justify-center tw:px-4 tw:py-10 tw:text-center"
    >
      {typeof title === "string" && nameDocument(title)}
      <span className="tw:mb-5 tw:grid tw:size-14 tw:place-items-center tw:rounded-panel tw:border tw:border-line tw:bg-surface tw:text-ink-soft tw:shadow-raised">
        <Icon name={iconName} size={24} />
      </span>
      <h1 className="tw:text-xl tw:font-semibold tw:tracking-tight tw:text-balance tw:wrap-anywhere">{title}</h1>
      {children && <div className="tw:mt-2 tw:max-w-[52ch] tw:text-balance tw:text-ink-soft">{children}</div>}
      {actions && <div className="tw:mt-6 tw:flex tw:flex-wrap tw:justify-center tw:gap-2">{actions}</div>}
    </section>
  );
}
