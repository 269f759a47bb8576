import type { ReactNode } from "react";

/** The end of a form in the website editor. It stays in view while the fields scroll. */
export const SubmitRow = ({ children }: { children: ReactNode }) => (
  <div className="tw:sticky tw:-bottom-4 tw:z-1 tw:-mx-4 tw:mt-auto tw:-mb-4 tw:flex tw:flex-wrap tw:gap-2 tw:border-t tw:border-line tw:bg-surface tw:px-4 tw:py-3">
    {children}
  </div>
);
