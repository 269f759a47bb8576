import type { ComponentPropsWithoutRef, ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { asset } from "@/kernel/asset";
import { cn } from "@/kit/cn";
import { AuthLanguageSelect } from "./AuthLanguageSelect";
import { AuthStepStrip, type AuthStep } from "./page/AuthStepStrip";

/**
 * Read once as the module loads, not on each render.
 */
const year = new Date().getFullYear();

/**
 * A div's own `title` is a plain string; leaving it out frees the name for a heading that may be
 * any node.
 */
interface AuthLayoutProps extends Omit<ComponentPropsWithoutRef<"div">, "title"> {
  title?: ReactNode;
  subtitle?: ReactNode;
  steps?: readonly AuthStep[] | null;
  activeStep?: string | null;
  /** A partner's own mark in place of the product's logo. */
  logo?: ReactNode;
}

/** The frame of the pages outside the dashboard: a ticket whose stub says where one is. "sign-up-layout" widens it. */
export function AuthLayout({
  title,
  subtitle,
  steps,
  activeStep,
  logo,
  className,
  children,
  ...rest
}: AuthLayoutProps) {
  const { t } = useTranslation("auth");
  // With no title or subtitle, an empty `steps` gives 0 here, and `0 && …` would print that 0 on
  // the page; `!!` turns it into false.
  const hasStub = !!(title || subtitle || steps?.length);
  return (
    <div
      className={cn(
        "tw:flex tw:min-h-dvh tw:flex-col tw:items-center tw:bg-canvas tw:bg-[radial-gradient(70rem_32rem_at_50%_-6rem,var(--tw-color-accent-line),transparent_72%)] tw:px-3 tw:sm:px-6",
        "tw:[--auth-width:440px] tw:[&.sign-up-layout]:[--auth-width:600px]",
        className,
      )}
      {...rest}
    >
      <AuthLanguageSelect className="tw:mt-3 tw:self-end" />
      <main className="tw:flex tw:w-full tw:max-w-(--auth-width) tw:grow tw:flex-col tw:pt-1 tw:sm:pt-[clamp(0px,12vh-64px,72px)]">
        <div className="tw:mb-6 tw:self-center">
          {logo ?? <img src={asset("/resources/images/new-logo.svg")} alt="logo" height={28} className="tw:h-7" />}
        </div>
        {hasStub && (
          <>
            <header className="tw:rounded-t-panel tw:border tw:border-b-0 tw:border-line tw:bg-surface tw:px-5 tw:pt-7 tw:pb-3 tw:text-center tw:sm:px-9">
              {title && <h1 className="tw:text-2xl tw:font-semibold tw:tracking-tight tw:text-balance">{title}</h1>}
              {subtitle && <p className="tw:mt-1.5 tw:text-pretty tw:wrap-anywhere tw:text-ink-soft">{subtitle}</p>}
              {!!steps?.length && <AuthStepStrip steps={steps} activeStep={activeStep} className="tw:mt-5" />}
            </header>
            <Perforation />
          </>
        )}
        <div
          className={cn(
            "tw:flex tw:flex-col tw:gap-4 tw:border tw:border-line tw:bg-surface tw:px-5 tw:pb-8 tw:shadow-raised tw:sm:px-9",
            hasStub ? "tw:rounded-b-panel tw:border-t-0 tw:pt-3" : "tw:rounded-panel tw:pt-8",
          )}
        >
          {children}
        </div>
      </main>
      <footer className="tw:py-6 tw:text-xs tw:text-ink-soft">{t("copyrightAllRightsReserved", { year })}</footer>
    </div>
  );
}

/**
 * At a 16px root size the strip is 24px high, and each 24px circle hangs 12px over its edge, where
 * `overflow-hidden` cuts it in half.
 */
function Perforation() {
  // The circle has no fill, so the canvas shows through. Its 12px shadow paints the surface from
  // 12px to 24px inside the edge, which overlaps the middle span that starts at 20px.
  const notch =
    "tw:absolute tw:top-0 tw:size-6 tw:rounded-full tw:border tw:border-line tw:shadow-[0_0_0_12px_var(--tw-color-surface)]";
  return (
    <div aria-hidden className="tw:relative tw:h-6 tw:overflow-hidden">
      <span className={cn(notch, "tw:-left-3")} />
      <span className={cn(notch, "tw:-right-3")} />
      <span className="tw:absolute tw:inset-x-5 tw:inset-y-0 tw:flex tw:items-center tw:bg-surface">
        <span className="tw:grow tw:border-t tw:border-dashed tw:border-line-strong" />
      </span>
    </div>
  );
}
