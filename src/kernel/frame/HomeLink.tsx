/*
 * Links to the start page through a logo image, whose alternative text is the client's name and so
 * names the link for screen readers.
 */
import { Link } from "react-router";
import { cn } from "@/kit/cn";
import { useClientName } from "../client-name";
import { getHeaderLogo } from "./white-label";

/** The product's logo, or the white-label partner's. */
export function HomeLink({ className }: { className?: string }) {
  return (
    <Link to="/" className={cn("tw:shrink-0 tw:rounded-tag", className)}>
      <img src={getHeaderLogo()} alt={useClientName()} className="tw:h-6 tw:max-w-40 tw:object-contain" />
    </Link>
  );
}
