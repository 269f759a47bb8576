import type { ComponentPropsWithoutRef } from "react";
import { cn } from "@/kit/cn";

export const authLinkLook =
  "tw:rounded-tag tw:font-medium tw:text-accent tw:underline-offset-2 tw:not-disabled:hover:underline tw:disabled:text-ink-faint";

/** An action inside a sentence, which looks like the links beside it. */
export function AuthLinkButton({ className, ...rest }: ComponentPropsWithoutRef<"button">) {
  return <button type="button" className={cn(authLinkLook, className)} {...rest} />;
}
