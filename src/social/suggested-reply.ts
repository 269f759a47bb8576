/** An internal note that begins like this holds an answer that the brand may send. */
export const SUGGESTED_REPLY_MARKER = "[suggested_reply]";
