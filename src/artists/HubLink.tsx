import type { ReactNode } from "react";
import { Link } from "react-router";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { cn } from "@/kit/cn";
import { hubPath, type HubRef } from "./hub-ref";

interface HubLinkProps {
  hub: HubRef;
  className?: string;
  children: ReactNode;
}

/** An act, a stage or a day, as the way to its hub. */
export function HubLink({ hub, className, children }: HubLinkProps) {
  const { id } = useOpenEvent();
  return (
    <Link to={hubPath(id, hub)} className={cn("tw:text-inherit tw:hover:underline", className)}>
      {children}
    </Link>
  );
}
