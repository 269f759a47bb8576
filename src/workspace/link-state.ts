import { oneOf } from "@/kernel/api/record";

/** Of a link by which somebody works without an account. What a platform calls by another word can still be stopped. */
export const linkState = oneOf("active", "expired", "stopped", "revoked", "none");
