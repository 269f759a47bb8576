/*
 * Maps an issue's severity to a badge variant, with undefined for any other severity.
 */
import type { BadgeVariant } from "@/kit/badges/Badge";

export const SEVERITY_LOOKS: Partial<Record<string, BadgeVariant>> = { clash: "danger", check: "pending" };
