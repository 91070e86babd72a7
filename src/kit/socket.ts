import { localAddress } from './address'
import { NETWORK_TIMEOUT_MS } from './network'

interface SocketListeners {
  onOpen(): void
  onText(text: string): void
  /** The connection has ended, or never came about. Not heard after `close`. */
  onClose(): void
}

export function connectSocket(url: string, { onOpen, onText, onClose }: SocketListeners) {
  const socket = new WebSocket(localAddress(url))
  socket.onopen = onOpen
  socket.onmessage = ({ data }) => typeof data === 'string' && onText(data)
  socket.onclose = onClose
  setTimeout(() => socket.readyState === WebSocket.CONNECTING && socket.close(), NETWORK_TIMEOUT_MS)

  return {
    send(text: string) {
      if (socket.readyState === WebSocket.OPEN) socket.send(text)
    },
    close() {
      Object.assign(socket, { onopen: null, onmessage: null, onclose: null })
      socket.close()
    },
  }
}
