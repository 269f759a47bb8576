/*
 * Gives a router link the auth link look, combined with the caller's className.
 */
import { Link, type LinkProps } from "react-router";
import { cn } from "@/kit/cn";
import { authLinkLook } from "../AuthLinkButton";

export function AuthLink({ className, ...rest }: LinkProps) {
  return <Link className={cn(authLinkLook, className)} {...rest} />;
}
