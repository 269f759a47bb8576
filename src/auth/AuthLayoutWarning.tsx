import type { ReactNode } from "react";
import { Callout } from "@/kit/status/Callout";

/** What went wrong on a sign-in page; screen readers say it at once. */
export function AuthLayoutWarning({ children, className }: { children: ReactNode; className?: string }) {
  return (
    <Callout role="alert" iconName="error-circle" className={className}>
      {children}
    </Callout>
  );
}
