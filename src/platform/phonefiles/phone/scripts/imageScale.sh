#!/bin/sh
# imageScale.sh SOURCE WIDTH HEIGHT TARGET LIMIT
exec /phone/bin/imageScale "$@"
