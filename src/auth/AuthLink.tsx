import type { ComponentPropsWithoutRef } from "react";
import { Link, type LinkProps } from "react-router";
import { cn } from "@/kit/cn";

const look =
  "tw:rounded-tag tw:font-medium tw:text-accent tw:underline-offset-2 tw:not-disabled:hover:underline tw:disabled:text-ink-faint";

export function AuthLink({ className, ...rest }: LinkProps) {
  return <Link className={cn(look, className)} {...rest} />;
}

/** An action inside a sentence, which looks like the links beside it. */
export function AuthLinkButton({ className, ...rest }: ComponentPropsWithoutRef<"button">) {
  return <button type="button" className={cn(look, className)} {...rest} />;
}
