interface SocketSteps {
  /** Sent when the socket opens and then after each `interval`. */
  text: string
  interval: number
  onMessage(): unknown
}

/**
 * Listens to a web socket until the returned function is called. One that can't connect, or ends, says nothing: it only
 * tells sooner what the app asks for anyway.
 */
export function openSocket(address: string, { text, interval, onMessage }: SocketSteps) {
  let timer: ReturnType<typeof setInterval> | undefined
  const stop = () => clearInterval(timer)
  let socket: WebSocket
  try {
    socket = new WebSocket(address)
  } catch {
    // The address is none, or the page's security policy forbids it.
    return stop
  }
  socket.onopen = () => {
    socket.send(text)
    timer = setInterval(() => socket.send(text), interval)
  }
  socket.onmessage = onMessage
  socket.onclose = stop
  return () => {
    stop()
    socket.onmessage = null
    socket.close()
  }
}
