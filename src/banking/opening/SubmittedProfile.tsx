export const SubmittedProfile = (_: object & Record<string, unknown>) => null;
