/** Finds codes in pictures, beside the page's own work, so that the list under the camera stays smooth. */
export class CodeReader {
  readonly #worker = new Worker(new URL('./reader.worker.ts', import.meta.url), { type: 'module' })

  /** The text of a code in the picture that the camera shows now; empty when there is none. One at a time. */
  async read(video: HTMLVideoElement): Promise<string> {
    const picture = await createImageBitmap(video)
    return new Promise((resolve, reject) => {
      this.#worker.onerror = reject
      this.#worker.onmessage = ({ data }: MessageEvent<string | undefined>) =>
        data === undefined ? reject(new Error('The decoder does not run')) : resolve(data)
      this.#worker.postMessage(picture, [picture])
    })
  }

  close(): void {
    this.#worker.terminate()
  }
}
