/** The account page's part in which users show who they are. */
export const VERIFICATION_SECTION = "verify-identity";
export const VERIFICATION_PATH = `/account#${VERIFICATION_SECTION}`;
