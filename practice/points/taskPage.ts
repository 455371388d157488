import { PracticeFile } from '../practice'
import { escapeHtml, webPage } from '../webPage'

/** A page of the points shop with one button, which posts to the page's own address and then leads back. */
export const taskPage = (title: string, text: string, button: string) =>
  webPage(
    title,
    `<section><h2>${escapeHtml(text)}</h2><p id="problem" role="alert"></p>
<button class="button" onclick="submit()">${escapeHtml(button)}</button></section>
<script>
  async function submit() {
    const answer = await fetch(location.href, { method: 'POST' }).catch(() => undefined)
    if (answer?.ok) back()
    else problem.textContent = answer ? await answer.text() : '网络异常'
  }
</script>`,
  )

export const taskDone = () => new PracticeFile('', 'text/plain')
export const taskRefused = (text: string) => new PracticeFile(text, 'text/plain; charset=utf-8', {}, 409)
