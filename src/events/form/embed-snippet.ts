// Inside a script element, "<" could end it.
const literal = (text: string): string => JSON.stringify(text).replaceAll("<", "\\u003c");

/** What an organiser pastes into another website to sell the event's tickets there. */
export function embedSnippet(slug: string, domain: string): string {
  const cacheBreaker = Math.round(Math.random() * 10_000_000_000);
  return `<script>
if (!window.KSRWidget) {
  window._ksrWidgetQueue = window._ksrWidgetQueue || [];
  window.KSRWidget = function (options) { window._ksrWidgetQueue.push(options); };
  window.KSRWidget._isPlaceholder = true;
}
new KSRWidget({ event: ${literal(slug)}, compact: 1, domain: ${literal(domain)} });
</script>
<script defer src="${domain}/resources/js/widget.js?${cacheBreaker}"></script>
<div id="ksr-container" style="width: 100%"></div>`;
}
