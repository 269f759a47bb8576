import "@fontsource-variable/inter/wght.css";
import type { ReactNode } from "react";
import { HomeLink } from "./HomeLink";

/** The frame of a page that a shared link opens, to anybody. */
export function SharedPage({ children }: { children: ReactNode }) {
  return (
    <div className="tw:mx-auto tw:flex tw:w-full tw:max-w-[1120px] tw:flex-col tw:gap-6 tw:px-4 tw:py-6 tw:md:px-8">
      <header className="tw:flex">
        <HomeLink />
      </header>
      <main>{children}</main>
    </div>
  );
}
